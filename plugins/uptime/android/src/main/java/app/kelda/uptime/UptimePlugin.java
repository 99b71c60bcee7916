package app.kelda.uptime;

import android.os.SystemClock;
import android.provider.Settings;
import com.getcapacitor.JSObject;
import com.getcapacitor.Plugin;
import com.getcapacitor.PluginCall;
import com.getcapacitor.PluginMethod;
import com.getcapacitor.annotation.CapacitorPlugin;

/** Native part of `Uptime` in src/app/platform/uptime.ts, which describes what to return. */
@CapacitorPlugin(name = "Uptime")
public class UptimePlugin extends Plugin {

    @PluginMethod
    public void now(PluginCall call) {
        String start = Settings.Global.getString(getContext().getContentResolver(), Settings.Global.BOOT_COUNT);
        call.resolve(new JSObject().put("start", start).put("time", SystemClock.elapsedRealtime()));
    }
}

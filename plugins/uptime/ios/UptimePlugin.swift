import Capacitor
import Darwin

/// Native part of `Uptime` in src/app/platform/uptime.ts, which describes what to return.
@objc(UptimePlugin)
public class UptimePlugin: CAPPlugin, CAPBridgedPlugin {
    public let identifier = "UptimePlugin"
    public let jsName = "Uptime"
    public let pluginMethods: [CAPPluginMethod] = [
        CAPPluginMethod(name: "now", returnType: CAPPluginReturnPromise)
    ]

    @objc func now(_ call: CAPPluginCall) {
        // This clock goes on while the phone sleeps, and ignores changes of the date.
        let time = clock_gettime_nsec_np(CLOCK_MONOTONIC_RAW) / 1_000_000
        call.resolve(["start": bootSession() ?? "", "time": Double(time)])
    }

    private func bootSession() -> String? {
        var name = [CChar](repeating: 0, count: 64)
        var size = name.count
        return sysctlbyname("kern.bootsessionuuid", &name, &size, nil, 0) == 0 ? String(cString: name) : nil
    }
}

import { Injectable, inject } from '@angular/core';
import { browserNameOf } from '@platform/browser-support';
import { SETTINGS } from '../settings';
import { authenticationMethod, currentUser, deviceID } from '../storage/stored-keys';
import { SignInWayService } from './sign-in-way.service';
import { generateUUId } from './uuid';

/** Channel through which a user was created or changed. The identity back end records it with every change. */
export interface TraceObject {
  creationChannel: 'viredove' | 'unara';
  creationChannelType: string;
}

@Injectable({ providedIn: 'root' })
export class DeviceIdentityService {
  private readonly settings = inject(SETTINGS);
  private readonly signInWay = inject(SignInWayService);
  private readonly onWeb = this.settings.isBrowserBuild === 'true';

  /** Returns the device's id, which stays the same as long as the browser or the app keeps its storage. */
  getDeviceId(): string {
    return deviceID.get() ?? this.setDeviceID();
  }

  setDeviceID(): string {
    const id = `${generateUUId()}-${this.onWeb ? browserNameOf(navigator.userAgent) : this.settings.platformBuild}`;
    deviceID.set(id);
    return id;
  }

  /**
   * Returns data about the way in which the user signed in, for a request to the identity back end. `url` is the
   * address of the request.
   */
  getTraceObject(url = '', channelType?: string): TraceObject {
    return {
      creationChannel: this.onWeb ? 'viredove' : 'unara',
      creationChannelType: channelType || this.signInChannel(url),
    };
  }

  private signInChannel(url: string): string {
    const method = authenticationMethod.get();
    if (method === 'he' || method === 'otp') return this.getProviderForOTP(url);
    return (currentUser.get() ?? this.signInWay.userName())?.includes('@') ? 'email' : 'phone';
  }

  private getProviderForOTP(url: string): 'he' | 'otp' {
    return url.includes('login/phone/he') ? 'he' : 'otp';
  }
}

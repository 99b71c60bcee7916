import { Injectable, inject } from '@angular/core';
import { KeldaApiService, answerOf } from '../api/kelda-api.service';
import { DeviceIdentityService } from '../session/device-identity.service';
import { NetworkTestsService } from './network-tests.service';

/** Records that a Colombian user lets the app measure the mobile network, and begins to. */
@Injectable({ providedIn: 'root' })
export class NetworkPermissionService {
  private readonly api = inject(KeldaApiService);
  private readonly deviceIdentity = inject(DeviceIdentityService);
  private readonly networkTests = inject(NetworkTestsService);

  /** A failure changes nothing for the user. */
  async userPermissionAPIForNetworkPrivacy(): Promise<void> {
    const path = '/api/v2.0/app/user/permission?_format=json';
    const body = { permissionType: 'network_measurement', trace: this.deviceIdentity.getTraceObject() };
    const request = this.api.postData(this.api.getServerURL(true) + path, body, {
      errorEvent: 'network_privacy_acceptance',
      endpointLabel: `{hostName}${path}`,
    });
    const answer = await answerOf(request).catch(() => undefined);
    if (answer) await this.networkTests.setNetworkBackgroundTestEnabled();
  }
}

/** The speed-test kit of the device, which also measures the network in the background. */
export abstract class NetworkTests {
  abstract setBackgroundTests(enabled: boolean): void;
  abstract setSubscriber(phoneNumber: string): void;
}

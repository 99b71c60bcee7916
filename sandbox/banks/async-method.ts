import type { AsyncOrderAnswer } from '@core/records/orders';
import type { CustomerCall } from '../back-ends/back-ends';
import type { Order } from '../world/purchase-types';
import type { World } from '../world/world';

/** What paying by one method takes. */
export interface AsyncMethod {
  /** What the order's answer says besides its id. */
  ask: (order: Order, world: World, call: CustomerCall) => AsyncOrderAnswer['config'];
  /** What is paid, where the check of the data lists it. */
  data?: (order: Order) => object;
  /** The account or customer is known now: the answer leads to the bank's page, asks for a code, or pays. */
  confirm: (call: CustomerCall, order: Order, world: World) => AsyncOrderAnswer;
}

import type { AsyncOrderAnswer } from '@core/records/orders';
import type { CustomerCall } from '../back-ends/back-ends';
import type { Order } from '../world/purchase-types';
import type { World } from '../world/world';

/** How orders are paid with one payment method. */
export interface AsyncMethod {
  /** Content of the answer to a new order, except its id. */
  ask: (order: Order, world: World, call: CustomerCall) => AsyncOrderAnswer['config'];
  /** Details of the purchase, for methods whose check page lists them. */
  data?: (order: Order) => object;
  /**
   * Handles the data that the customer entered. Pays the order, or answers with the bank's page or a request for a
   * code.
   */
  confirm: (call: CustomerCall, order: Order, world: World) => AsyncOrderAnswer;
}

import type { AsyncOrderAnswer } from '@core/records/orders';
import type { CustomerCall } from '../back-ends/back-ends';
import type { Order } from '../world/purchase-types';
import type { World } from '../world/world';

/** How the back end answers requests about orders that are paid with a certain payment method. */
export interface AsyncMethod {
  /** Returns the field `config` of the answer to a request that creates an order. The caller adds the order's id. */
  orderConfig: (order: Order, world: World, call: CustomerCall) => AsyncOrderAnswer['config'];
  /** Returns the details of the purchase. Only needed if the app shows them on the last page before paying. */
  orderData?: (order: Order) => object;
  /**
   * Handles the data that the customer entered: pays the order, or answers with the bank's page or a request for a
   * code.
   */
  confirm: (call: CustomerCall, order: Order, world: World) => AsyncOrderAnswer;
}

import type { AsyncOrderAnswer } from '@core/records/orders';
import type { CustomerCall } from '../back-ends/back-ends';
import type { Order } from '../world/purchase-types';
import type { World } from '../world/world';

/** How the back end answers requests about orders that are paid with a certain payment method. */
export interface AsyncMethod {
  /**
   * Returns the content of the page that opens once the order is created, such as its form and buttons. The answer
   * contains it in the field `config`, together with the order's id.
   */
  orderConfig: (order: Order, world: World, call: CustomerCall) => AsyncOrderAnswer['config'];
  /** Returns the details of the purchase. Only needed if the app shows them on the last page before paying. */
  orderData?: (order: Order) => object;
  /**
   * Handles the data that the customer entered: pays the order, answers with the address of the bank's page, or sends
   * the customer a one-time code.
   */
  confirm: (call: CustomerCall, order: Order, world: World) => AsyncOrderAnswer;
}

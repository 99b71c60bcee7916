/*
 * Renders the widget for a home account with simulated answers and checks which product is
 * unfolded, which buttons it has, and when the product list gives way to a message.
 */
import { expect, test } from 'vitest';
import { testWidget } from '../testing/test-widget';
import { MyPlanHomeComponent } from './my-plan-home.component';

const account = { businessUnit: 'home', billingAccountId: '9' } as const;
const product = (id: number) => ({
  productId: { value: id },
  productName: { formattedValue: `Producto ${id}` },
  offeringList: [{ status: { label: 'Estado', formattedValue: `activo ${id}`, show: true } }],
});
const action = { show: true, label: 'Detalle', externalUrl: 'https://x/1' };

test('unfolds one product at a time, with its own buttons', async () => {
  const { answer, card, press, text, went } = await testWidget(MyPlanHomeComponent, { account });
  // The buttons are keyed by product id. Product 2 has both an outside page and a web component,
  // which shows that the web component replaces the "Detalle" button.
  const actions = {
    detailButton: { 1: action, 2: action },
    detailButtonWebComponent: { 2: { show: true, label: 'Componente', slug: 'plan' } },
  };
  await answer({ data: { products: [product(1), product(2)] }, config: { actions } });
  const [first, second] = ['section:nth-of-type(1) .product', 'section:nth-of-type(2) .product'];

  await press(first);
  expect(text()).toContain('activo 1 Detalle');
  await press('section:nth-of-type(1) .link-button');
  expect(went).toHaveBeenLastCalledWith('outside', 'https://x/1', 'Detalle de Producto', undefined, true);

  // Opening the second product must fold the first one, so the first one's status disappears.
  await press(second);
  expect(text()).not.toContain('activo 1');
  expect(text()).toContain('activo 2 Componente');
  expect(text()).not.toContain('Detalle');
  await press('section:nth-of-type(2) .link-button');
  expect(went).toHaveBeenLastCalledWith('component', 'plan');

  // Pressing the unfolded product again folds it, which leaves none open.
  await press(second);
  expect(card.querySelector('[aria-expanded=true]')).toBeNull();
});

// With "hide" the whole widget is empty, heading included. With "empty" the heading stays and the
// message takes the place of the products.
test.each([
  ['hide', ''],
  ['empty', 'Productos contratadosNada aún'],
])('hides the products if the answer also contains the message "%s"', async (value, shown) => {
  const { answer, text } = await testWidget(MyPlanHomeComponent, { account });
  await answer({ data: { products: [product(1)], noData: { value, message: 'Nada aún' } } });
  expect(text()).toBe(shown);
});

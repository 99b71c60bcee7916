/*
 * Draws the detail block together with its child components and checks the texts, ids, images and
 * clicks that result. Each test passes its rows to `show`, which sets the inputs, waits until the
 * block is drawn and returns the page to search in. A fake `ResizeObserver` replaces the global
 * one before each test, so that long values get their unfold button without a real layout.
 */
import { TestBed } from '@angular/core/testing';
import { provideTranslateService, TranslateService } from '@ngx-translate/core';
import { beforeEach, describe, expect, test, vi } from 'vitest';
import { CommonLabelValueComponent } from './common-label-value.component';
import type { LabelValueRow } from './label-value-row';

/**
 * Fake `ResizeObserver` that makes every text too high for its box, so that the component treats the text as cut off.
 */
class CuttingObserver {
  constructor(private readonly report: () => void) {}
  observe(box: HTMLElement): void {
    // The clamped text counts as cut if `scrollHeight` is greater than `clientHeight`, so 96 must
    // exceed the height of the box. Observing the same box again is possible only because the
    // value stays the same: redefining this fixed property with another value would throw.
    Object.defineProperty(box, 'scrollHeight', { value: 96 });
    // Report at once, because no resize will happen in the test.
    this.report();
  }
  disconnect(): void {
    // The component calls `disconnect`, but this fake observer has nothing to disconnect.
  }
}

async function show(rows: LabelValueRow[], options: { rowValueCheck?: boolean } = {}) {
  const fixture = TestBed.createComponent(CommonLabelValueComponent);
  fixture.componentRef.setInput('data', rows);
  fixture.componentRef.setInput('titleId', 'title0');
  fixture.componentRef.setInput('rowValueCheck', options.rowValueCheck ?? false);
  await fixture.whenStable();
  const page: HTMLElement = fixture.nativeElement;
  // `textOf` returns undefined if no element has the id, and an empty text if the element is there
  // but empty.
  return { fixture, page, textOf: (id: string) => page.querySelector(`[id="${id}"]`)?.textContent?.trim() };
}

beforeEach(() => {
  vi.stubGlobal('ResizeObserver', CuttingObserver);
  TestBed.configureTestingModule({ providers: [provideTranslateService({ lang: 'es' })] });
  TestBed.inject(TranslateService).setTranslation('es', { PAY: { CARD: 'Tarjeta' } });
});

describe('CommonLabelValueComponent', () => {
  const button: LabelValueRow = { isChoosePaymentMethodButton: true, label: 'Editar', clickEventName: 'edit' };

  // The last two columns are the expected texts without white space, first with `rowValueCheck`
  // off, then with it on. Only the entry with an empty value differs: its label disappears in the
  // strict block. Buttons are shown in both, whatever their value.
  test.each([
    ['a value', { label: 'Monto', value: '10' }, 'Monto10', 'Monto10'],
    ['an empty value', { label: 'Monto', value: '' }, 'Monto', ''],
    ['no value', { label: 'Monto' }, '', ''],
    ['a button', button, 'Editar', 'Editar'],
    ['a button with an empty value', { ...button, value: '' }, 'Editar', 'Editar'],
  ])('shows an entry with %s', async (_, row, shown, shownByStrictBlock) => {
    expect((await show([row])).page.textContent?.replace(/\s/g, '')).toBe(shown);
    expect((await show([row], { rowValueCheck: true })).page.textContent?.replace(/\s/g, '')).toBe(shownByStrictBlock);
  });

  test('translates and masks values, and gives each one its own id', async () => {
    const { textOf } = await show([
      { label: 'PAY.CARD', isLabelTransRequired: true, value: '4111111111111234', isHalfCreditCardMaskRequired: true },
      { label: 'PAY.CARD', value: 'PAY.CARD', isValueTransRequired: true },
      { label: 'Vence', value: '12/30' },
    ]);
    // The id ends with the block's `titleId` and the entry's index: "title0" and 0 give "title00".
    // The part before it depends on how the value is shown: masked, translated or plain.
    expect(textOf('itemLabeltitle00')).toBe('Tarjeta');
    expect(textOf('itemValuecreditCardMasktitle00')).toBe('**** 1234');
    // The label is a translation key too, but without `isLabelTransRequired` it is shown as it is.
    expect(textOf('itemLabeltitle01')).toBe('PAY.CARD');
    expect(textOf('itemValuetitle01')).toBe('Tarjeta');
    expect(textOf('itemValueDefaulttitle02')).toBe('12/30');
  });

  test('uses the file name of an image as its id and alternative text', async () => {
    const { page } = await show([{ id: 'include', value: ['https://img.example/apps/a.png', '/b.png'] }]);
    expect([...page.querySelectorAll('img')].map(({ id, alt }) => [id, alt])).toEqual([
      ['a.png', 'a.png'],
      ['b.png', 'b.png'],
    ]);
  });

  test('reports the name of the pressed button to the page', async () => {
    const { fixture, page } = await show([{ label: 'Número', value: '7' }, button]);
    const pressed = vi.fn();
    fixture.componentInstance.buttonClick.subscribe(pressed);
    // The button is the second entry, so its id is "edit", then "title0", then the index 1.
    page.querySelector<HTMLButtonElement>('#edittitle01')?.click();
    expect(pressed.mock.lastCall?.[0]).toMatchObject({ type: 'click', clickEventName: 'edit' });
  });

  test('keeps a long value unfolded, and cuts a new one again', async () => {
    const row = { label: 'Paquete', canShowDataWithMoreOption: true, moreButtonLabel: 'Más' };
    const { fixture, page } = await show([{ ...row, value: 'Muy largo' }]);
    expect(page.querySelector('button')?.textContent).toContain('Más');
    page.querySelector('button')?.click();
    await fixture.whenStable();
    expect(page.querySelector('button')).toBeNull();

    // Only the value changes, and that is enough to fold the text again, because `isFolded` goes
    // back to true with each new text.
    fixture.componentRef.setInput('data', [{ ...row, value: 'Otro muy largo' }]);
    await fixture.whenStable();
    expect(page.querySelector('button')).not.toBeNull();
  });
});

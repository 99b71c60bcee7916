/*
 * Drives the auto-complete field through DOM events and compares the listed rows, the field's text
 * and the emitted entries. Each test calls show, which renders the component, records its output
 * and focuses the field to open the list. Time is faked, so a test must call pause before the
 * effects of debounced typing become visible.
 */
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { provideTranslateService } from '@ngx-translate/core';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { AutoCompleteComponent } from './auto-complete.component';

/**
 * The first entry serves as the prompt, and the last has a null label, which is listed as an empty
 * row.
 */
const banks = ['Selecciona tu banco', 'BANCO SOL', 'Bancamía', 'Itaú', null].map((label, i) => ({ label, value: i }));
const accounts = ['Norte', 'Sur'].map((name, i) => ({
  customerAccountIdAlias: name,
  customerAccountId: `90${i}`,
  searchKey: `${name} #90${i}`,
}));
const ofBanks = { items: banks, fieldToFilter: 'label' };
const ofPayers = { items: ['3001234567', '3009876543'], isPayerAccountModel: true, validations: { maxLength: '10' } };
const ofAccounts = { items: accounts, isUserAccountListModel: true };

let fixture: ComponentFixture<AutoCompleteComponent<string | object>>;
let emitted: unknown[];

/**
 * Subscribes before the first change detection, so that emissions during the initial rendering are
 * recorded too.
 */
function show(inputs: object): HTMLInputElement {
  fixture = TestBed.createComponent<AutoCompleteComponent<string | object>>(AutoCompleteComponent);
  for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
  emitted = [];
  fixture.componentInstance.setSelectedItem.subscribe((entry) => emitted.push(entry));
  fixture.detectChanges();
  const field = fixture.nativeElement.querySelector('input') as HTMLInputElement;
  field.dispatchEvent(new Event('focus'));
  return field;
}

const options = () => [...fixture.nativeElement.querySelectorAll('[role=option]')] as HTMLElement[];
const listed = () => options().map((option) => option.textContent?.trim());

/**
 * The default of 200 ms covers both debounces of the component: 100 ms for checking a typed
 * account number, 200 ms for filtering.
 */
function pause(milliseconds = 200): void {
  vi.advanceTimersByTime(milliseconds);
  fixture.detectChanges();
}

function type(field: HTMLInputElement, text: string): void {
  field.value = text;
  field.dispatchEvent(new Event('input'));
}

function press(field: HTMLInputElement, ...keys: string[]): void {
  for (const key of keys) field.dispatchEvent(new KeyboardEvent('keydown', { key, cancelable: true }));
  fixture.detectChanges();
}

beforeEach(() => {
  // The fake clock must be in place before a component is created, so that its debounce timers run
  // on it.
  vi.useFakeTimers();
  Element.prototype.scrollIntoView = () => undefined;
  TestBed.configureTestingModule({ providers: [provideTranslateService()] });
});
afterEach(() => vi.useRealTimers());

describe('List of an auto-complete field', () => {
  // Matching ignores case but not accents, so "itau" doesn't find "Itaú". The prompt is cut off
  // before filtering, so "selecciona" finds nothing. No translations are loaded, so the notice
  // about missing results appears as its key.
  test.each([
    ['every bank except the prompt', ofBanks, '', ['BANCO SOL', 'Bancamía', 'Itaú', '']],
    ['banks regardless of upper and lower case', ofBanks, 'banc', ['BANCO SOL', 'Bancamía']],
    ['no bank whose accents differ from the typed text', ofBanks, 'itau', []],
    ['no prompt, even if it matches', ofBanks, 'selecciona', []],
    ['account numbers', ofPayers, '9876', ['3009876543']],
    ['accounts by name or number', ofAccounts, '#901', ['Sur #901']],
    ['nothing if there are no items', { items: '' }, '', []],
  ])('contains %s', (_, inputs, text, rows) => {
    const field = show(inputs);
    type(field, text);
    pause();
    expect(listed()).toEqual(rows);
    expect(fixture.nativeElement.textContent.includes('BILLPAY.NO_RESULTS')).toBe(rows.length === 0);
  });

  // Showing an entry resets the filter to an empty text, so "Norte #900" in the field doesn't
  // narrow the list.
  test('offers all accounts, although the field shows the first one', () => {
    const field = show(ofAccounts);
    expect(field.value).toBe('Norte #900');
    pause();
    options()[1].click();
    fixture.detectChanges();
    expect([field.value, emitted, listed()]).toEqual(['Sur #901', [accounts[1]], []]);
  });
});

test('chooses among the matching entries by keyboard, and closes only the list with Escape', () => {
  const field = show(ofBanks);
  const outside = vi.fn();
  fixture.nativeElement.addEventListener('keydown', outside);
  type(field, 'banc');
  // No pause is needed, because an arrow key applies the typed text at once. From -1, ArrowUp
  // wraps to the last of two matches, index 1; ArrowDown then wraps to index 0, "BANCO SOL".
  press(field, 'ArrowUp');
  expect(field.getAttribute('aria-activedescendant')).toBe(options()[1].id);
  expect(options()[1].getAttribute('aria-selected')).toBe('true');
  press(field, 'ArrowDown', 'Enter');
  expect([field.value, emitted]).toEqual(['BANCO SOL', [banks[1]]]);
  press(field, 'ArrowDown', 'Escape');
  expect(listed()).toEqual([]);
  expect(outside).not.toHaveBeenCalled();
  // While the list is closed, the field must leave Enter and Escape to the form.
  press(field, 'Enter', 'Escape');
  // Closing the list reset the active index to -1, so Enter found no entry to choose.
  expect(emitted).toHaveLength(1);
});

test('shows the chosen bank again when the user leaves the field', () => {
  const field = show({ ...ofBanks, selectedItem: banks[3] });
  const leave = () => {
    field.dispatchEvent(new Event('blur'));
    fixture.detectChanges();
    return field.value;
  };
  type(field, 'BANCO');
  expect(leave()).toBe('Itaú');
  expect(emitted).toEqual([]);
  // Emptying the field discards the chosen bank and emits an empty text at once, so leaving no
  // longer restores "Itaú".
  type(field, '');
  type(field, 'BANCO');
  expect(leave()).toBe('');
  expect(emitted).toEqual(['']);
});

// With a maximum length of 10, nine digits emit an empty text, while ten digits that aren't in the
// list emit undefined. Empty input emits just once, from the input handler, because the delayed
// check skips empty text.
test.each([
  ['3001234567', ['3001234567']],
  ['300123456', ['']],
  ['3000000000', [undefined]],
  ['', ['']],
])('typing the account number "%s" chooses %o', (text, chosen) => {
  const field = show(ofPayers);
  type(field, text);
  pause(100);
  expect(emitted).toEqual(chosen);
});

test('choosing an entry cancels the check of the text typed before', () => {
  const field = show(ofPayers);
  fixture.detectChanges();
  type(field, '300');
  // The click comes before the 100 ms check. It replaces the pending "300" with an empty text;
  // otherwise the check would emit an empty text after the choice.
  options()[1].click();
  pause();
  expect([field.value, emitted]).toEqual(['3009876543', ['3009876543']]);
});

import { withPlainDigits } from '@core/format/digits';

/**
 * Converts Arabic and other digits to "0" to "9" while the user types, in all fields but those for passwords. Checks and
 * back ends know no others.
 */
export function convertTypedDigits(): void {
  // Convert the text before the browser inserts it: the cursor then stays in its place, even in fields for e-mail
  // addresses, where scripts can't move it.
  document.addEventListener(
    'beforeinput',
    (event) => {
      const { data, target, isComposing } = event;
      if (!data || isComposing || !isConverted(target) || withPlainDigits(data) === data) return;
      event.preventDefault();
      document.execCommand('insertText', false, withPlainDigits(data));
    },
    true,
  );
  // Browsers may also insert text that can't be converted before, such as the suggestions of a phone's keyboard.
  document.addEventListener(
    'input',
    ({ target }) => {
      if (!isConverted(target) || withPlainDigits(target.value) === target.value) return;
      const { selectionStart: cursor } = target;
      target.value = withPlainDigits(target.value);
      if (cursor !== null) target.setSelectionRange(cursor, cursor);
    },
    true,
  );
}

const isConverted = (target: EventTarget | null): target is HTMLInputElement =>
  target instanceof HTMLInputElement && !target.autocomplete.endsWith('password');

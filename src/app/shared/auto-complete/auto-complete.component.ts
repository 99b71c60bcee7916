import {
  Component,
  type ElementRef,
  afterRenderEffect,
  computed,
  effect,
  input,
  linkedSignal,
  output,
  signal,
  viewChild,
  viewChildren,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';
import { BehaviorSubject, debounceTime } from 'rxjs';
import { lengthLimit } from '@core/format/validators';
import { listOf } from '@core/format/values';
import type { FieldValidations, ListOf } from '@core/records/backend';
import { type TextFormat, TypedAsDirective } from '@shared/forms/typed-as.directive';
import { digitsOf } from '@shared/forms/typed-digits';
import { fieldText, filterListByText } from './filter-list-by-text';

let count = 0;

/**
 * Text field with a list that narrows to the typed text. The list contains records with a `label`, such as banks,
 * account numbers (`isPayerAccountModel`), or customer accounts (`isUserAccountListModel`).
 */
@Component({
  selector: 'kelda-auto-complete',
  templateUrl: './auto-complete.component.html',
  styleUrl: './auto-complete.component.scss',
  imports: [ReactiveFormsModule, TranslatePipe, TypedAsDirective],
})
export class AutoCompleteComponent<T extends string | object> {
  readonly items = input<ListOf<T>>();
  readonly placeholder = input('');
  /**
   * Name of the property in which the typed text is searched. If it is set, the first entry of the list is a prompt
   * that can't be chosen.
   */
  readonly fieldToFilter = input('');
  readonly label = input('');
  readonly isPayerAccountModel = input(false);
  /** Format of an account number while it is typed. */
  readonly typedAs = input<TextFormat>();
  readonly isUserAccountListModel = input(false);
  readonly validations = input<FieldValidations | null>();
  /** Entry that is selected at first, such as a bank that the back end suggests. */
  readonly selectedItem = input<T>();
  /** Emits the chosen entry, or an empty text or `undefined` when the typed text matches no entry. */
  readonly setSelectedItem = output<T | '' | undefined>();

  // Unique id of the field. Pages can lie on top of each other, so their fields need different ids.
  protected readonly id = `autoComplete${count++}`;
  protected readonly form = computed(() => (this.isPayerAccountModel() ? (this.typedAs() ?? digitsOf) : undefined));

  protected readonly text = new FormControl('', { nonNullable: true });
  private chosen?: T;

  /** Text typed since the last choice. The list and the check of the text wait for a pause in typing. */
  private readonly filterTextChanged = new BehaviorSubject('');
  private readonly searchItem = signal('');
  private readonly searchedField = computed(() => {
    if (this.isPayerAccountModel()) return 'payerAccount';
    return this.isUserAccountListModel() ? 'searchKey' : this.fieldToFilter();
  });
  protected readonly entries = computed(() => {
    const items = listOf(this.items());
    return filterListByText(this.fieldToFilter() ? items.slice(1) : items, this.searchItem(), this.searchedField());
  });

  protected readonly shouldShowList = signal(false);
  protected readonly isListShown = computed(() => this.shouldShowList() && this.entries().length > 0);
  /** Index of the entry that was reached by keyboard, or -1. */
  protected readonly active = linkedSignal({
    source: () => [this.entries(), this.shouldShowList()],
    computation: () => -1,
  });
  private readonly field = viewChild.required<ElementRef<HTMLElement>>('field');
  private readonly rows = viewChildren<ElementRef<HTMLElement>>('row');

  constructor() {
    effect(() => {
      const first = this.isUserAccountListModel() ? listOf(this.items())[0] : undefined;
      this.show(this.selectedItem() ?? first);
    });
    this.filterTextChanged.pipe(debounceTime(200), takeUntilDestroyed()).subscribe((text) => this.searchItem.set(text));
    this.filterTextChanged
      .pipe(debounceTime(100), takeUntilDestroyed())
      .subscribe((text) => this.sendMatchedSelectedValue(text));
    afterRenderEffect(() => {
      if (this.isListShown()) this.field().nativeElement.scrollIntoView({ block: 'nearest' });
    });
    afterRenderEffect(() => this.rows()[this.active()]?.nativeElement.scrollIntoView({ block: 'nearest' }));
  }

  protected addFocus(): void {
    this.shouldShowList.set(true);
  }

  /**
   * Shows the chosen entry again when the user leaves the field, instead of the typed text. A typed account number
   * stays as it is.
   */
  protected removeFocus(): void {
    if (!this.isPayerAccountModel()) this.show(this.chosen);
    const close = () => this.shouldShowList.set(false);
    // The page moves up when the list closes. If a button is being pressed, wait until the press ends, because the
    // button would move away from under the finger.
    if (document.querySelector(':active')) document.addEventListener('mouseup', close, { once: true });
    else close();
  }

  protected onInput(text: string): void {
    if (!text && !this.isUserAccountListModel()) this.chosen = undefined;
    this.shouldShowList.set(true);
    this.filterTextChanged.next(text);
    if (!text) this.setSelectedItem.emit('');
  }

  protected onKeyDown(event: KeyboardEvent): void {
    if (!this.follows(event.key)) return;
    event.preventDefault();
    // Hide the key press from the modal around the field, because Escape would close the modal, too.
    event.stopPropagation();
  }

  protected itemClicked(entry: T): void {
    if (this.fieldToFilter() && !fieldText(entry, this.fieldToFilter())) return;
    this.shouldShowList.set(false);
    this.show(entry);
    this.setSelectedItem.emit(entry);
  }

  protected rowText(entry: T): string {
    if (typeof entry === 'string') return entry;
    return fieldText(entry, this.isUserAccountListModel() ? 'searchKey' : 'label');
  }

  private chosenText(entry: T | undefined): string {
    if (!entry) return '';
    if (!this.isUserAccountListModel()) return this.rowText(entry);
    return `${fieldText(entry, 'customerAccountIdAlias')} #${fieldText(entry, 'customerAccountId')}`;
  }

  /** Shows an entry as the chosen one, and clears the typed text, so that the list is complete again. */
  private show(entry: T | undefined): void {
    this.chosen = entry;
    this.text.setValue(this.chosenText(entry));
    this.filterTextChanged.next('');
  }

  /** Moves through the list or chooses an entry by keyboard. Returns true if the key had an effect on the list. */
  private follows(key: string): boolean {
    switch (key) {
      case 'ArrowDown':
      case 'ArrowUp':
        this.move(key === 'ArrowDown' ? 1 : -1);
        return true;
      case 'Enter': {
        const entry = this.entries()[this.active()];
        if (entry) this.itemClicked(entry);
        return entry !== undefined;
      }
      case 'Escape': {
        const wasOpen = this.shouldShowList();
        this.shouldShowList.set(false);
        return wasOpen;
      }
      default:
        return false;
    }
  }

  private move(step: 1 | -1): void {
    this.shouldShowList.set(true);
    this.searchItem.set(this.filterTextChanged.value);
    const last = this.entries().length - 1;
    const next = this.active() + step;
    this.active.set(next > last ? Math.min(0, last) : next < 0 ? last : next);
  }

  /** Chooses an account number that was typed in full, if the list contains it. */
  private sendMatchedSelectedValue(text: string): void {
    const validations = this.validations();
    if (!text || !validations || !this.isPayerAccountModel()) return;
    const isWhole = text.length === lengthLimit(validations.maxLength);
    this.setSelectedItem.emit(isWhole ? listOf(this.items()).find((entry) => entry === text) : '');
  }
}

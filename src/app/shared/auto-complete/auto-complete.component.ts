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
import { type TypedForm, TypedAsDirective } from '@shared/forms/typed-as.directive';
import { digitsOf } from '@shared/forms/typed-digits';
import { fieldText, filterListByText } from './filter-list-by-text';

let count = 0;

/**
 * A field whose list narrows to what is typed. It chooses among records with a `label`, such as banks, among
 * account numbers (the payer-account model), or among customer accounts (the user-account model).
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
  /** The field of a record that is searched. The first record is then the form's prompt, and can't be chosen. */
  readonly fieldToFilter = input('');
  readonly label = input('');
  readonly isPayerAccountModel = input(false);
  /** How an account number is typed. */
  readonly typedAs = input<TypedForm>();
  readonly isUserAccountListModel = input(false);
  readonly validations = input<FieldValidations | null>();
  /** What is chosen already, such as a bank that the form came with. */
  readonly selectedItem = input<T>();
  /** An empty text, or nothing, when what is typed chooses nothing. */
  readonly setSelectedItem = output<T | '' | undefined>();

  // Pages lie above each other, so every field needs ids of its own.
  protected readonly id = `autoComplete${count++}`;
  protected readonly form = computed(() => (this.isPayerAccountModel() ? (this.typedAs() ?? digitsOf) : undefined));

  protected readonly text = new FormControl('', { nonNullable: true });
  private chosen?: T;

  /** What was typed since the last choice; the list and the check of the text wait for a pause. */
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
  /** The row that the keyboard has reached. */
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

  /** The field then says what is chosen. An account number counts as it was typed. */
  protected removeFocus(): void {
    if (!this.isPayerAccountModel()) this.show(this.chosen);
    const close = () => this.shouldShowList.set(false);
    // The page moves up as the list closes: a press must end first, or it misses the button that it is for.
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
    // Escape would close the modal around the field, too.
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

  /** Nothing of what was typed before counts any more, and the list is whole again. */
  private show(entry: T | undefined): void {
    this.chosen = entry;
    this.text.setValue(this.chosenText(entry));
    this.filterTextChanged.next('');
  }

  /** Whether the key was one of the list's. */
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

  /** An account number that was typed in full is chosen, if it is one of the list. */
  private sendMatchedSelectedValue(text: string): void {
    const validations = this.validations();
    if (!text || !validations || !this.isPayerAccountModel()) return;
    const isWhole = text.length === lengthLimit(validations.maxLength);
    this.setSelectedItem.emit(isWhole ? listOf(this.items()).find((entry) => entry === text) : '');
  }
}

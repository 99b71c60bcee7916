/*
 * Shows the label of the selected option on a button and opens a dialog with radio buttons to
 * change it. Options from the back end are first normalized to strings, and both the displayed
 * label and the dialog are derived from that list. The selection is a two-way model, written only
 * when the user confirms.
 */
import { Component, computed, inject, input, model } from '@angular/core';
import type { ListOf } from '@core/records/backend';
import type { LinkOption } from '@core/records/linking';
import { listOf } from '@core/format/values';
import { OverlaysService } from '@core/ui/overlays.service';

/** Field with several options, of which the user selects one in a dialog. */
@Component({
  selector: 'kelda-select-dropdown',
  template: `
    <div class="field" [id]="identity()">
      <span class="label" [id]="identity() + 'Label'">{{ labelValue() }}</span>
      <button
        type="button"
        aria-haspopup="dialog"
        [attr.aria-labelledby]="identity() + 'Label ' + identity() + 'Value'"
        (click)="onSelectDropDown()"
      >
        <span [id]="identity() + 'Value'">{{ selectedLabel() }}</span>
        <img class="icon" src="assets/imgs/chevron-down-outline.svg" alt="" />
      </button>
    </div>
  `,
  styleUrl: './select-dropdown.component.scss',
})
export class SelectDropdownComponent {
  private readonly overlays = inject(OverlaysService);

  /** Id of the element that contains the label and the button. Tools outside the app, such as analytics, rely on it. */
  readonly identity = input.required<string>();
  readonly labelValue = input<string | null>();
  readonly data = input<ListOf<LinkOption>>();
  readonly value = model<string>();

  /**
   * Values may be numbers or missing. As strings they can be compared with `value`: 2 becomes '2',
   * and null becomes ''.
   */
  private readonly options = computed(() =>
    listOf(this.data()).map(({ value, label }) => ({ value: String(value ?? ''), label: label ?? '' })),
  );
  /**
   * Stays empty if no option matches the value. If two options share a value, the first one
   * supplies the label.
   */
  protected readonly selectedLabel = computed(
    () => this.options().find(({ value }) => value === this.value())?.label ?? '',
  );

  protected async onSelectDropDown(): Promise<void> {
    // Without options there is nothing to choose, so the button does nothing.
    if (!this.options().length) return;
    const picker = await this.overlays.alert({
      cssClass: 'service-pop-over',
      header: this.labelValue() ?? undefined,
      inputs: this.options().map((option) => ({ ...option, type: 'radio', checked: option.value === this.value() })),
      buttons: [
        { text: 'CANCELAR', role: 'cancel' },
        { text: 'CONTINUAR', role: 'confirm' },
      ],
    });
    await picker.present();
    const { data, role } = await picker.onDidDismiss<{ values?: string }>();
    // Cancelling, or confirming with no option selected, leaves the value as it was. An option
    // whose value is '' can still be chosen, since only undefined is ruled out.
    if (role === 'confirm' && data?.values !== undefined) this.value.set(data.values);
  }
}

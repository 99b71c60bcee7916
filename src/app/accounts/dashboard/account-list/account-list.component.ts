/*
 * Passes the accounts it receives to its template, picks an icon for each and reports the chosen
 * account to the parent, which does the opening.
 */
import { Component, input, output } from '@angular/core';
import { maintenanceNote } from '@core/accounts/account-rules';
import type { UserAccount } from '@core/records/account';

const DEFAULT_ICON = '/assets/imgs/home/default-account@3x.png';

/** Lists the user's lines and home accounts. Each is a button that opens the account. */
@Component({
  selector: 'kelda-account-list',
  templateUrl: './account-list.component.html',
  styleUrl: './account-list.component.scss',
})
export class AccountListComponent {
  readonly accounts = input.required<readonly UserAccount[]>();
  readonly openAccounts = output<UserAccount>();

  protected readonly maintenanceNote = maintenanceNote;

  /**
   * The file name needs both parts; if either is missing or empty, the default icon is used at
   * once.
   */
  protected iconOf({ businessUnit, partyType }: UserAccount): string {
    return businessUnit && partyType ? `/assets/imgs/home/${businessUnit}-${partyType}@3x.png` : DEFAULT_ICON;
  }

  protected useDefaultIcon({ target }: Event): void {
    const icon = target as HTMLImageElement;
    // `src` returns the absolute URL, hence `endsWith`. Without this check, a default icon that
    // fails to load would be set again after each error, without end.
    if (!icon.src.endsWith(DEFAULT_ICON)) icon.src = DEFAULT_ICON;
  }
}

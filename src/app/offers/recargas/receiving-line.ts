import { Injectable, computed, inject, signal } from '@angular/core';
import { AccountsService } from '@core/accounts/accounts.service';
import { CountryService } from '@core/accounts/country.service';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { AppStorageService } from '@core/storage/app-storage.service';

/** Another line that the customer chose to top up. It is stored for the next time that the same account tops up. */
interface StoredLine {
  account: string;
  number: string;
}

/** Holds the line that receives a top-up. The widget for top-ups shows this line, and the payment contains it. */
@Injectable()
export class ReceivingLine {
  private readonly accounts = inject(AccountsService);
  private readonly country = inject(CountryService);
  private readonly purchase = inject(PurchaseStateService);
  private readonly storage = inject(AppStorageService);

  /** Account for which the widget was created. A later change of account doesn't affect it. */
  readonly payer = this.accounts.selectedAccountNumber();
  private readonly chosen = signal<{ other?: string } | undefined>(undefined);

  /**
   * Number of another line, with the country's prefix. Undefined for the customer's own line. Until the customer
   * chooses a line in this widget, the line that was chosen for the whole purchases page applies.
   */
  readonly other = computed(() => {
    const chosen = this.chosen();
    return chosen ? chosen.other : this.purchase.thirdPartyPaymentNumber();
  });
  readonly number = computed(() => this.other() ?? this.payer);
  readonly label = computed(() => {
    const other = this.other();
    return other ? this.country.getClippedAccountNum(other) : this.accounts.getAccountDisplayId();
  });

  constructor() {
    if (this.purchase.consumeOwnLineTopUp()) this.chooseOwn();
  }

  /** Resolves when the number that was chosen for the previous top-up has been restored. */
  readonly restored = this.restore();

  /** Chooses the line with the number that the customer has typed. */
  choose(typed: string): void {
    const number = this.country.prependCountryCode(typed.replace(/\s/g, ''));
    if (this.country.getDestinationObjDetails(number) === 'Self') return this.chooseOwn();
    this.chosen.set({ other: number });
    this.store({ account: this.payer, number });
  }

  chooseOwn(): void {
    this.purchase.consumeOwnLineTopUp();
    this.chosen.set({});
    this.store(undefined);
  }

  private async restore(): Promise<void> {
    const stored = await this.storage.getFromStorage('phoneNoForRecharge');
    if (this.chosen() || !isStoredLine(stored) || stored.account !== this.payer) return;
    this.chosen.set({ other: stored.number });
  }

  /**
   * Stores the chosen line for the next top-up, or removes it. Failures are ignored, because top-ups work without the
   * stored line.
   */
  private store(line: StoredLine | undefined): void {
    const done = line
      ? this.storage.setIntoStorage('phoneNoForRecharge', line)
      : this.storage.removeFromStorage('phoneNoForRecharge');
    void done.catch(() => undefined);
  }
}

function isStoredLine(stored: unknown): stored is StoredLine {
  const { account, number } = (stored ?? {}) as Partial<Record<keyof StoredLine, unknown>>;
  return typeof account === 'string' && typeof number === 'string' && /^\d+$/.test(number);
}

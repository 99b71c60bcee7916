import { Injectable, computed, inject, signal } from '@angular/core';
import { AccountsService } from '@core/accounts/accounts.service';
import { CountryService } from '@core/accounts/country.service';
import { PurchaseStateService } from '@core/state/purchase-state.service';
import { AppStorageService } from '@core/storage/app-storage.service';

/** What is kept for the next card, with the account on whose card the number was chosen. */
interface StoredLine {
  account: string;
  number: string;
}

/** The line that a top-up card tops up. What is shown and what is sent both follow from here. */
@Injectable()
export class ReceivingLine {
  private readonly accounts = inject(AccountsService);
  private readonly country = inject(CountryService);
  private readonly purchase = inject(PurchaseStateService);
  private readonly storage = inject(AppStorageService);

  /** The card belongs to the account for which it was made. */
  readonly payer = this.accounts.selectedAccountNumber();
  private readonly chosen = signal<{ other?: string } | undefined>(undefined);

  /** Another line, with its prefix; none for the own one. Until one is chosen here, it is that of the purchases page. */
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
    if (this.purchase.takeOwnTopUp()) this.chooseOwn();
  }

  /** Done when the number that was chosen on the card before this one is back. */
  readonly restored = this.restore();

  /** A number as typed. */
  choose(typed: string): void {
    const number = this.country.prependCountryCode(typed.replace(/\s/g, ''));
    if (this.country.getDestinationObjDetails(number) === 'Self') return this.chooseOwn();
    this.chosen.set({ other: number });
    this.store({ account: this.payer, number });
  }

  chooseOwn(): void {
    this.purchase.takeOwnTopUp();
    this.chosen.set({});
    this.store(undefined);
  }

  private async restore(): Promise<void> {
    const stored = await this.storage.getFromStorage('phoneNoForRecharge');
    if (this.chosen() || !isStoredLine(stored) || stored.account !== this.payer) return;
    this.chosen.set({ other: stored.number });
  }

  /** A full storage keeps nobody from topping up. */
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

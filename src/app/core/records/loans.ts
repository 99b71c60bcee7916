import type { BackendAction, BackendResponse, BackendValue, ListOf } from './backend';
import type { OfferProduct } from './offers';
import type { LoanConfirmation } from './orders';

/** What a line can borrow: balance, or a package that it pays later. */
export interface LoanOffer extends OfferProduct {
  fee?: BackendValue | null;
}

export type AvailableLoans = BackendResponse<
  {
    products?: ListOf<LoanOffer>;
    /** There is nothing to choose: the first one is taken. */
    skipOffer?: BackendValue<boolean> | null;
    /** What the check of the data says of the loan. */
    confirmation?: LoanConfirmation | null;
  },
  {
    title?: BackendValue<string> | null;
    loanLabel?: BackendValue<string> | null;
    /** Folder of the offers' images. */
    imagePath?: string | null;
    actions?: Record<string, BackendAction | undefined | null> | null;
  }
>;

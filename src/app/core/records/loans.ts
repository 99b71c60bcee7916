import type { BackendAction, BackendResponse, BackendValue, ListOf } from './backend';
import type { OfferProduct } from './offers';
import type { LoanConfirmation } from './orders';

/** Loan that a line can take: balance, or a package that it pays for later. */
export interface LoanOffer extends OfferProduct {
  fee?: BackendValue | null;
}

export type AvailableLoans = BackendResponse<
  {
    products?: ListOf<LoanOffer>;
    /** True if the app skips the choice of a loan and takes the first of `products`. */
    skipOffer?: BackendValue<boolean> | null;
    /** Texts of the page on which the customer confirms the loan. */
    confirmation?: LoanConfirmation | null;
  },
  {
    title?: BackendValue<string> | null;
    loanLabel?: BackendValue<string> | null;
    /** Folder of the images that belong to the loan offers. */
    imagePath?: string | null;
    actions?: Record<string, BackendAction | undefined | null> | null;
  }
>;

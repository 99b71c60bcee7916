import { Component, input, model } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { StoredCard } from '@core/records/cards';
import { CreditCardInfoPipe } from '@shared/cards/credit-card-info.pipe';
import { TypedAsDirective } from '@shared/forms/typed-as.directive';
import { upTo } from '@shared/forms/typed-digits';
import { MethodOptionComponent } from '../stored-methods/method-option.component';
import { type CardChoice, cardNumberOf, expiryText, needsCode } from './card-step-rules';

/** List of the customer's stored cards. If the chosen card requires its security code, a field for it appears below. */
@Component({
  selector: 'kelda-stored-cards',
  imports: [CreditCardInfoPipe, MethodOptionComponent, TranslatePipe, TypedAsDirective],
  templateUrl: './stored-cards.component.html',
  styleUrl: './stored-cards.component.scss',
})
export class StoredCardsComponent {
  readonly cards = input.required<readonly StoredCard[]>();
  /** Whether the list ends with an entry for a new card. */
  readonly offersNewCard = input(false);
  readonly chosen = model<CardChoice>();
  readonly code = model('');

  protected readonly asCode = upTo(4);
  protected readonly cardNumberOf = cardNumberOf;
  protected readonly expiryText = expiryText;
  protected readonly needsCode = needsCode;

  protected choose(choice: CardChoice): void {
    this.code.set('');
    this.chosen.set(choice);
  }
}

import { Component, ElementRef, ViewEncapsulation, afterRenderEffect, inject, input, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { EMPTY, fromEvent, map, merge } from 'rxjs';
import { LayoutService } from '@core/ui/layout.service';
import { NavigateWebBackComponent } from '@shared/navigate-web-back/navigate-web-back.component';
import { type Paid, ReceiverComponent } from '@shared/receiver/receiver.component';
import { PendingWarningsComponent } from './pending-warnings.component';

/**
 * The frame of every step of a payment, in one column: the title, what is paid, for whom and how much, and the page's own
 * cards. What leads on stands in an element of the class "foot", which is always in sight.
 */
@Component({
  selector: 'kelda-payment-step',
  imports: [IonContent, NavigateWebBackComponent, PendingWarningsComponent, ReceiverComponent, TranslatePipe],
  templateUrl: './payment-step.component.html',
  styleUrl: './payment-step.component.scss',
  // The parts of a step stand in the templates of the pages.
  encapsulation: ViewEncapsulation.None,
})
export class PaymentStepComponent {
  protected readonly isDesktop = inject(LayoutService).isDesktop;

  /** A text or its key. Phones have it in the header. */
  readonly heading = input<string>();
  readonly headingId = input<string>();
  readonly previousRoute = input<string>();
  /** What the head of the page says is paid. */
  readonly payment = input<Paid>();
  /** The payment itself, if the head shows something else, such as the loan that pays. */
  readonly paying = input<Paid>();

  /** Some browsers draw the keyboard over the page, and the button with it. */
  protected readonly underKeyboard = toSignal(heightUnderKeyboard(), { initialValue: 0 });

  private readonly content = viewChild.required(IonContent, { read: ElementRef });

  constructor() {
    afterRenderEffect((onCleanup) => {
      const content: HTMLElement = this.content().nativeElement;
      let height = 0;
      const observer = new ResizeObserver(() => {
        const field = document.activeElement;
        // The foot came up with the keyboard, maybe over the field that it is for.
        if (content.offsetHeight < height && content.contains(field)) field?.scrollIntoView({ block: 'nearest' });
        height = content.offsetHeight;
      });
      observer.observe(content);
      onCleanup(() => observer.disconnect());
    });
  }
}

function heightUnderKeyboard() {
  const seen = window.visualViewport;
  if (!seen) return EMPTY;
  const page = document.documentElement;
  return merge(fromEvent(seen, 'resize'), fromEvent(seen, 'scroll')).pipe(
    // Who has enlarged the page sees a part of it without any keyboard.
    map(() => (seen.scale > 1 ? 0 : Math.max(0, Math.round(page.clientHeight - seen.height - seen.offsetTop)))),
  );
}

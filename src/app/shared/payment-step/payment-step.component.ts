import { Component, ElementRef, ViewEncapsulation, afterRenderEffect, inject, input, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe } from '@ngx-translate/core';
import { EMPTY, fromEvent, map, merge } from 'rxjs';
import { LayoutService } from '@core/ui/layout.service';
import { NavigateWebBackComponent } from '@shared/navigate-web-back/navigate-web-back.component';
import { type PaymentOrReceiver, ReceiverComponent } from '@shared/receiver/receiver.component';
import { PendingWarningsComponent } from './pending-warnings.component';

/**
 * Frame of every step of a payment, in one column: the title, what is paid, for whom and how much, and the step's own
 * cards. The button that continues is in an element of the class "foot", which is always visible.
 */
@Component({
  selector: 'kelda-payment-step',
  imports: [IonContent, NavigateWebBackComponent, PendingWarningsComponent, ReceiverComponent, TranslatePipe],
  templateUrl: './payment-step.component.html',
  styleUrl: './payment-step.component.scss',
  // The styles are global, because they also apply to the content that pages place in this frame.
  encapsulation: ViewEncapsulation.None,
})
export class PaymentStepComponent {
  protected readonly isDesktop = inject(LayoutService).isDesktop;

  /** Title of the step, as a text or its translation key. Phones show it in the header. */
  readonly heading = input<string>();
  readonly headingId = input<string>();
  readonly previousRoute = input<string>();
  /** Payment that the head of the page describes, or only the receiving line if nothing has been chosen yet. */
  readonly payment = input<PaymentOrReceiver>();
  /**
   * Payment that the customer is about to make. Needed if `payment` contains something else, for example only the line
   * that gets a loan. The page warns if an earlier payment for the same purpose is still pending.
   */
  readonly warningsFor = input<PaymentOrReceiver>();

  /**
   * Height in pixels of the part of the page that the keyboard covers. The page leaves this space free below its
   * buttons, because some browsers would draw the keyboard over them.
   */
  protected readonly underKeyboard = toSignal(heightUnderKeyboard(), { initialValue: 0 });

  private readonly content = viewChild.required(IonContent, { read: ElementRef });

  constructor() {
    afterRenderEffect((onCleanup) => {
      const content: HTMLElement = this.content().nativeElement;
      let height = 0;
      const observer = new ResizeObserver(() => {
        const field = document.activeElement;
        // When the keyboard opens, the bar with the buttons moves up. Scroll the field that is being filled in back
        // into view.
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
    // If the user has zoomed in, the keyboard's height can't be measured, because the visible area is smaller anyway.
    map(() => (seen.scale > 1 ? 0 : Math.max(0, Math.round(page.clientHeight - seen.height - seen.offsetTop)))),
  );
}

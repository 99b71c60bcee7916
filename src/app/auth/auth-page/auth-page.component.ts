import { Component, booleanAttribute, inject, input, output, viewChild } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import type { AlertKind } from '@core/events/event-emit.service';
import { AlertComponent } from '@shared/alert/alert.component';
import { type BackButtonIds, LoginBarComponent } from '../login-bar/login-bar.component';

/** Frame of the pages around the sign-in: the back button, the banner, and the sheet with the page's heading. */
@Component({
  selector: 'kelda-auth-page',
  imports: [AlertComponent, LoginBarComponent, TranslatePipe],
  template: `
    <kelda-alert width="var(--form-width)" />
    <kelda-login-bar
      [parent]="parent()"
      [backButtonIds]="backButtonIds()"
      [handlesBack]="handlesBack()"
      (back)="back.emit()"
    />
    <main class="sheet">
      <h1 [attr.id]="headingId()">{{ heading() | translate }}</h1>
      <ng-content />
    </main>
  `,
  styleUrl: './auth-page.component.scss',
})
export class AuthPageComponent {
  private readonly translate = inject(TranslateService);
  private readonly alert = viewChild.required(AlertComponent);
  private readonly bar = viewChild.required(LoginBarComponent);

  /** Heading of the page, as a text or a translation key. */
  readonly heading = input.required<string>();
  /** Page that the back button opens if the app was started on this page. */
  readonly parent = input.required<string>();
  // Ids of the heading and of the back button. Tools outside the app rely on them.
  readonly headingId = input<string>();
  readonly backButtonIds = input<BackButtonIds>(['back', 'backClickedBtn']);
  /** True if the page handles the back button itself, by the output `back`. */
  readonly handlesBack = input(false, { transform: booleanAttribute });
  readonly back = output();

  /** Shows a text, or the text of a translation key, in the banner. */
  showAlert(type: AlertKind, text: string): void {
    this.alert().show(type, this.translate.instant(text));
  }

  hideAlert(): void {
    this.alert().hideAlert();
  }

  /** Goes back, like the arrow at the top of the page. */
  goBack(): void {
    this.bar().goBack();
  }
}

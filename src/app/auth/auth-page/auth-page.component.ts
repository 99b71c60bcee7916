import { Component, booleanAttribute, inject, input, output, viewChild } from '@angular/core';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import type { AlertKind } from '@core/events/event-emit.service';
import { AlertComponent } from '@shared/alert/alert.component';
import { type BackIds, LoginBarComponent } from '../login-bar/login-bar.component';

/** Frames a page around the sign-in: the way back, the banner, and the sheet with the page's heading. */
@Component({
  selector: 'kelda-auth-page',
  imports: [AlertComponent, LoginBarComponent, TranslatePipe],
  template: `
    <kelda-alert width="var(--form-width)" />
    <kelda-login-bar [parent]="parent()" [backIds]="backIds()" [keepsWayBack]="keepsWayBack()" (back)="back.emit()" />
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

  /** A text or its key. */
  readonly heading = input.required<string>();
  /** Where the way back leads when the app was opened here. */
  readonly parent = input.required<string>();
  // For outside tools.
  readonly headingId = input<string>();
  readonly backIds = input<BackIds>(['back', 'backClickedBtn']);
  /** The page goes back by itself, by `back`. */
  readonly keepsWayBack = input(false, { transform: booleanAttribute });
  readonly back = output();

  /** Takes a text, or the key of one. */
  showAlert(type: AlertKind, text: string): void {
    this.alert().show(type, this.translate.instant(text));
  }

  hideAlert(): void {
    this.alert().hideAlert();
  }

  /** As its arrow does. */
  goBack(): void {
    this.bar().goBack();
  }
}

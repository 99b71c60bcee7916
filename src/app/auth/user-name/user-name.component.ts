import { Component, ElementRef, inject, input, viewChild } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';
import { UserName } from './user-name';

let fields = 0;

/** Input field for a user name. The page provides the service `UserName`, which holds the typed text. */
@Component({
  selector: 'kelda-user-name',
  imports: [ReactiveFormsModule, TranslatePipe],
  template: `
    <label class="field">
      <span>{{ label() }}</span>
      <input
        #input
        type="email"
        name="username"
        autocomplete="username"
        autocapitalize="none"
        spellcheck="false"
        required
        [id]="inputId()"
        [readonly]="isFixed()"
        [formControl]="userName.control"
        [attr.aria-invalid]="userName.problem() ? true : null"
        [attr.aria-describedby]="problemId"
      />
    </label>
    <p class="error" aria-live="polite" [id]="problemId">
      @if (userName.problem(); as problem) {
        {{ problem | translate }}
      }
    </p>
  `,
  styles: `
    :host {
      display: block;
    }

    .field {
      margin: 0;
    }

    .error {
      margin: var(--space-1) 0 0;
      color: var(--color-error);
      font-size: var(--text-small);
    }
  `,
})
export class UserNameComponent {
  protected readonly userName = inject(UserName);
  private readonly input = viewChild.required<ElementRef<HTMLInputElement>>('input');

  readonly label = input.required<string | null | undefined>();
  readonly inputId = input('user-text-field');
  /** True if the user name is shown but can't be changed. */
  readonly isFixed = input(false);

  /**
   * Id of the error message. It is unique, because pages that are hidden below the open one may contain the same field.
   */
  protected readonly problemId = `user-name-problem-${fields++}`;

  focus(): void {
    this.input().nativeElement.focus();
  }
}

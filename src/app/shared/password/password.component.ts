import { Component, ElementRef, booleanAttribute, input, signal, viewChild } from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';

/** Password field with a button that shows the password. The page provides the hints and rules around it. */
@Component({
  selector: 'kelda-password',
  templateUrl: './password.component.html',
  styleUrl: './password.component.scss',
  imports: [ReactiveFormsModule],
})
export class PasswordComponent {
  private readonly input = viewChild.required<ElementRef<HTMLInputElement>>('input');

  readonly control = input.required<FormControl<string>>();
  readonly label = input.required<string | null | undefined>();
  readonly placeholder = input('');
  /** Rule for a valid password, such as its minimum length. It is shown below the field from the start. */
  readonly rule = input('');
  /**
   * Error message below the field. If it repeats the rule for valid passwords, the rule is shown only once, as an
   * error.
   */
  readonly problem = input<string>();
  readonly isRequired = input(true);
  /** True if the user chooses a new password. Browsers then don't fill in a stored one. */
  readonly isNew = input(false, { transform: booleanAttribute });

  // Several pages can be in the document at once, so each password field needs an id of its own.
  readonly inputId = input('password-input-field');
  readonly problemId = input('errorMessageNotEmailPhone');
  /**
   * HTML ids of the button that shows and hides the password. The button has the first id while the password is hidden,
   * and the second while it is visible.
   */
  readonly toggleIds = input<readonly [show: string, hide: string]>(['togglePasswordMode', 'togglePasswordMode']);

  protected readonly isShown = signal(false);

  focus(): void {
    this.input().nativeElement.focus();
  }
}

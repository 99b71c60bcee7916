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
  /** Rule for a valid password, shown below the field from the start. */
  readonly rule = input('');
  /** Error message. It may equal the rule, which is then shown as the error. */
  readonly problem = input<string>();
  readonly isRequired = input(true);
  /** Marks a new password. Browsers never fill it in from stored passwords. */
  readonly isNew = input(false, { transform: booleanAttribute });

  // Pages can lie on top of each other, so their fields need different ids.
  readonly inputId = input('password-input-field');
  readonly problemId = input('errorMessageNotEmailPhone');
  /** Ids of the toggle button while it shows the password, and while it hides it. */
  readonly toggleIds = input<readonly [show: string, hide: string]>(['togglePasswordMode', 'togglePasswordMode']);

  protected readonly isShown = signal(false);

  focus(): void {
    this.input().nativeElement.focus();
  }
}

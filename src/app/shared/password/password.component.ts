import { Component, ElementRef, booleanAttribute, input, signal, viewChild } from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';

/** A password that can be shown. What surrounds it (hints, rules) is its page's. */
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
  /** How it must be. Stands below the field from the start. */
  readonly rule = input('');
  /** What is wrong with it; the rule itself where that is all there is to say. */
  readonly problem = input<string>();
  readonly isRequired = input(true);
  /** A new password is never filled in from those that the browser has stored. */
  readonly isNew = input(false, { transform: booleanAttribute });

  // Ids tell the fields of pages apart that lie above each other.
  readonly inputId = input('password-input-field');
  readonly problemId = input('errorMessageNotEmailPhone');
  /** Of the button that shows the password, and of the one that hides it. */
  readonly toggleIds = input<readonly [show: string, hide: string]>(['togglePasswordMode', 'togglePasswordMode']);

  protected readonly isShown = signal(false);

  focus(): void {
    this.input().nativeElement.focus();
  }
}

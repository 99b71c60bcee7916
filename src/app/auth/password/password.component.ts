import { Component, ElementRef, computed, inject, input, signal, viewChild } from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { LoginTemplateService } from '../login-template.service';

/** A password that can be shown. */
@Component({
  selector: 'kelda-password',
  templateUrl: './password.component.html',
  styleUrls: ['../field.scss', './password.component.scss'],
  imports: [ReactiveFormsModule],
})
export class PasswordComponent {
  private readonly templates = inject(LoginTemplateService);
  private readonly input = viewChild<ElementRef<HTMLInputElement>>('input');

  readonly control = input.required<FormControl<string>>();
  /** What is wrong with it. */
  readonly problem = input<string>();

  protected readonly type = signal<'password' | 'text'>('password');
  protected readonly field = computed(() => this.templates.form()?.password);

  focus(): void {
    this.input()?.nativeElement.focus();
  }

  protected togglePasswordMode(): void {
    this.type.update((type) => (type === 'text' ? 'password' : 'text'));
  }
}

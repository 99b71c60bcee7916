import { Component, ElementRef, computed, inject, viewChild } from '@angular/core';
import { ReactiveFormsModule } from '@angular/forms';
import { TranslatePipe } from '@ngx-translate/core';
import { LoginTemplateService } from '../login-template.service';
import { UserName } from './user-name';

let fields = 0;

@Component({
  selector: 'kelda-user-name',
  imports: [ReactiveFormsModule, TranslatePipe],
  template: `
    @if (field()?.show) {
      <label class="field">
        <span>{{ field()?.label }}</span>
        <input
          #input
          id="user-text-field"
          type="email"
          name="username"
          autocomplete="username"
          autocapitalize="none"
          spellcheck="false"
          required
          [formControl]="userName.control"
          [attr.aria-invalid]="userName.problem() ? true : null"
          [attr.aria-describedby]="problemId"
        />
      </label>
      <p class="problem" aria-live="polite" [id]="problemId">
        @if (userName.problem(); as problem) {
          {{ problem | translate }}
        }
      </p>
    }
  `,
  styleUrl: '../field.scss',
})
export class UserNameComponent {
  protected readonly userName = inject(UserName);
  private readonly templates = inject(LoginTemplateService);
  private readonly input = viewChild<ElementRef<HTMLInputElement>>('input');

  /** The page below in the stack has the same field. */
  protected readonly problemId = `user-name-problem-${fields++}`;
  protected readonly field = computed(() => this.templates.form()?.user);

  focus(): void {
    this.input()?.nativeElement.focus();
  }
}

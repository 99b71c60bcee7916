import { Injectable, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { listOf } from '@core/format/values';
import { NetworkInfo } from '@platform/device-info';
import { ConfigurationApiService } from '@core/api/configuration-api.service';
import { failureText } from '@core/api/failure-text';
import { answerOf } from '@core/api/kelda-api.service';
import type { LoginTemplate } from '@core/records/login-template';
import { AppConfigurationService } from '@core/tabs/app-configuration.service';
import { filter, merge } from 'rxjs';

/** What the sign-in pages offer. One request serves them all. */
@Injectable({ providedIn: 'root' })
export class LoginTemplateService {
  private readonly api = inject(ConfigurationApiService);
  private readonly network = inject(NetworkInfo);
  private loading?: Promise<void>;

  readonly template = signal<LoginTemplate | undefined>(undefined);
  /** The fields of the sign-in with a password. */
  readonly form = computed(() => listOf(this.template()?.config?.forms)[0]?.secureLoginForm);
  /** Those of the sign-in by a link. */
  readonly linkForm = computed(() => listOf(this.template()?.config?.forms)[0]?.magicLinkLoginForm);
  /** Why there is no template: a text, or its key. */
  readonly failure = signal<string | undefined>(undefined);

  constructor() {
    const reconnected = this.network.changes.pipe(filter(() => this.network.isOnline()));
    // "INTENTAR DE NUEVO" of the offline screen asks for the app's configuration.
    const configured = toObservable(inject(AppConfigurationService).configApiData).pipe(filter(Boolean));
    merge(reconnected, configured)
      .pipe(
        filter(() => this.failure() !== undefined),
        takeUntilDestroyed(),
      )
      .subscribe(() => void this.load());
  }

  /** A failure to renew a template leaves the one that is there. */
  load(): Promise<void> {
    this.loading ??= this.request().finally(() => (this.loading = undefined));
    return this.loading;
  }

  private async request(): Promise<void> {
    this.failure.set(undefined);
    try {
      const template = await answerOf(this.api.getLoginTemplateData());
      if (template) this.template.set(template);
    } catch (failure) {
      if (!this.template()) this.failure.set(failureText(failure, 'MOBILE_VERIFICATION.JWT_ERROR'));
    }
  }
}

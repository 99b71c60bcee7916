import { Injectable, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { TranslateService } from '@ngx-translate/core';
import { isOffered, listOf } from '@core/format/values';
import { NetworkInfo } from '@platform/device-info';
import { ConfigurationApiService } from '@core/api/configuration-api.service';
import { failureText } from '@core/api/failure-text';
import type { LinkSentTexts, LoginField, LoginTemplate } from '@core/records/login-template';
import { AppConfigurationService } from '@core/tabs/app-configuration.service';
import { filter, merge } from 'rxjs';

/** Loads the template of the sign-in pages: their forms and ways to sign in. One request serves all these pages. */
@Injectable({ providedIn: 'root' })
export class LoginTemplateService {
  private readonly api = inject(ConfigurationApiService);
  private readonly network = inject(NetworkInfo);
  private readonly translate = inject(TranslateService);
  private loading?: Promise<void>;

  readonly template = signal<LoginTemplate | undefined>(undefined);
  /** Form that signs in with a password. */
  readonly form = computed(() => listOf(this.template()?.config?.forms)[0]?.secureLoginForm);
  /** Form that requests a one-time sign-in link. */
  readonly linkForm = computed(() => listOf(this.template()?.config?.forms)[0]?.magicLinkLoginForm);
  /** Reason why the template of the sign-in pages could not be loaded, as a text or a translation key. */
  readonly failure = signal<string | undefined>(undefined);

  constructor() {
    const reconnected = this.network.changes.pipe(filter(() => this.network.isOnline()));
    // The button "INTENTAR DE NUEVO" of the offline page only loads the app's configuration. Once that has arrived,
    // load this template again, too.
    const configured = toObservable(inject(AppConfigurationService).configApiData).pipe(filter(Boolean));
    merge(reconnected, configured)
      .pipe(
        filter(() => this.failure() !== undefined),
        takeUntilDestroyed(),
      )
      .subscribe(() => void this.load());
  }

  /** Loads the template of the sign-in pages. If the request fails, the template loaded before stays in use. */
  load(): Promise<void> {
    this.loading ??= this.request().finally(() => (this.loading = undefined));
    return this.loading;
  }

  private async request(): Promise<void> {
    this.failure.set(undefined);
    try {
      const template = await this.api.getLoginTemplateData();
      if (template) this.template.set(this.complete(template));
    } catch (failure) {
      if (!this.template()) this.failure.set(failureText(failure, 'MOBILE_VERIFICATION.JWT_ERROR'));
    }
  }

  /** Adds missing fields, labels and the button to the template, so that users can sign in even if it is incomplete. */
  private complete({ config }: LoginTemplate): LoginTemplate {
    const [form] = listOf(config?.forms);
    const needed = (part: LoginField | null | undefined, label: string) => ({
      ...part,
      show: isOffered(part),
      label: part?.label || this.translate.instant(label),
    });
    const { user, password } = form?.secureLoginForm ?? {};
    const link = form?.magicLinkLoginForm;
    const secureLoginForm = {
      user: needed(user, 'LOGIN.EMAIL_TEXT'),
      password: needed(password, 'LOGIN.CONTRASENA_TITLE'),
    };
    const magicLinkLoginForm = {
      user: needed(link?.user, 'LOGIN.EMAIL_TEXT'),
      captcha: needed(link?.captcha, 'LOGIN.CAPTCHA_LABEL'),
    };
    const actions = { ...config?.actions, login: needed(config?.actions?.login, 'LOGIN.INGRESAR_TEXT') };
    const sent = config?.magicLinkConfirmation;
    const confirmation = (texts: LinkSentTexts | null | undefined, title: string, label: string) => ({
      ...texts,
      title: texts?.title || this.translate.instant(title),
      label: texts?.label || this.translate.instant(label),
    });
    const magicLinkConfirmation = {
      Phone: confirmation(sent?.Phone, 'LOGIN.REVIEW_PHONE_PAGE_HEADER', 'LOGIN.REVIEW_PHONE_PAGE_TITLE'),
      email: confirmation(sent?.email, 'LOGIN.REVIEW_EMAIL_PAGE_TITLE', 'LOGIN.MAGIC_LINK_DESC'),
    };
    const forms = [{ secureLoginForm, magicLinkLoginForm }];
    return { config: { ...config, forms, magicLinkConfirmation, actions } };
  }
}

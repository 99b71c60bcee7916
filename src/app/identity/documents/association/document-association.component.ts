import { Component, DestroyRef, computed, inject, input, output, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { SETTINGS } from '@core/settings';
import type { PageAlert } from '@core/ui/alerts.service';
import { BackButtonService } from '@core/ui/back-button.service';
import { LoadingService } from '@core/ui/loading.service';
import { setDefaultClassOnSelection } from '@core/ui/select-fields';
import { DOCUMENT_COMPONENT, type RemoteComponent, type RemoteNews } from '@shared/remote-component/remote-component';
import { RemoteComponentComponent } from '@shared/remote-component/remote-component.component';
import { OutlineComponent } from '@shared/outline/outline.component';

/** What the component asks for, beyond the number. */
const selectors = ['countryDropdown', 'documentTypeDropdown'];

/**
 * The operator's component that associates an identity document with the user. It has the form, and says when it is
 * done. The page around it tells when it is entered and left.
 */
@Component({
  selector: 'kelda-document-association',
  imports: [IonButton, OutlineComponent, RemoteComponentComponent, TranslatePipe],
  templateUrl: './document-association.component.html',
  styles: `
    :host {
      display: block;
    }

    p {
      margin-top: 0;
    }
  `,
})
export class DocumentAssociationComponent {
  private readonly backButton = inject(BackButtonService);
  private readonly loading = inject(LoadingService);
  private readonly scriptUrl = inject(SETTINGS).documentWebComponentScriptUrl;
  private readonly translate = inject(TranslateService);

  /** Of the page, for what the component says. */
  readonly banner = input.required<PageAlert>();
  /** What the component is to offer. */
  readonly offer = input<Pick<RemoteComponent, 'showSkip' | 'isAutoLink' | 'isEmptyState'>>({});
  /** The user goes on without the component, which couldn't be loaded. */
  readonly left = output();

  protected readonly component = computed<RemoteComponent>(() => ({
    ...this.offer(),
    title: this.translate.instant('PROFILE.ADD_DOCUMENT_MAIN_TITLE'),
    tagHtml: DOCUMENT_COMPONENT,
    slug: DOCUMENT_COMPONENT,
    scriptUrl: this.scriptUrl,
  }));
  protected readonly state = signal<'loading' | 'shown' | 'failed'>('loading');
  private isInFront = false;
  private isWaiting = false;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.leave());
  }

  enter(): void {
    this.isInFront = true;
    // The component says when the page is done. Without it the button leads on, too.
    this.backButton.preventBackNavigationAndroid(() => {
      if (this.state() === 'failed') this.left.emit();
    });
  }

  leave(): void {
    if (!this.isInFront) return;
    this.isInFront = false;
    this.backButton.unsubscribeAndroidBackPrevent();
    this.wait(false);
  }

  protected hear(news: RemoteNews): void {
    if (news.kind === 'loading') {
      this.wait(news.isLoading);
      if (!news.isLoading) selectors.forEach(setDefaultClassOnSelection);
    }
    if (news.kind === 'message') this.banner().show(news.type, this.translate.instant(news.text || ' '));
    if (news.kind === 'documentAdded') this.banner().hideAlert();
  }

  /** The component may say it twice. */
  private wait(isWaiting: boolean): void {
    if (isWaiting === this.isWaiting || (isWaiting && !this.isInFront)) return;
    this.isWaiting = isWaiting;
    if (isWaiting) this.loading.showLoading();
    else this.loading.hideLoading();
  }
}

import { Component, DestroyRef, computed, inject, input, output, signal } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { SETTINGS } from '@core/settings';
import type { PageAlert } from '@core/ui/alerts.service';
import { BackButtonService } from '@core/ui/back-button.service';
import { LoadingService } from '@core/ui/loading.service';
import { setDefaultClassOnSelection } from '@core/ui/select-fields';
import {
  DOCUMENT_COMPONENT,
  type RemoteComponent,
  type ComponentEvent,
} from '@shared/remote-component/remote-component';
import { RemoteComponentComponent } from '@shared/remote-component/remote-component.component';
import { OutlineComponent } from '@shared/outline/outline.component';

/** Ids of the select fields in the remote component's form. */
const selectors = ['countryDropdown', 'documentTypeDropdown'];

/**
 * Shows the operator's remote component that links an identity document to the user. The remote component has the form
 * and reports when it is done. The page around it must call `enter` and `leave`.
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

  /** Banner of the page, for messages of the remote component. */
  readonly banner = input.required<PageAlert>();
  /** Options that the page sets for the remote component, such as a button to skip it. */
  readonly options = input<Pick<RemoteComponent, 'showSkip' | 'isAutoLink' | 'isEmptyState'>>({});
  /** Emits if the remote component couldn't be loaded and the user continues without it. */
  readonly skipped = output();

  protected readonly component = computed<RemoteComponent>(() => ({
    ...this.options(),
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
    // Ignore Android's back button while the remote component is open, because the component reports when the user is
    // done. If the component couldn't be loaded, the button leaves the page.
    this.backButton.preventBackNavigationAndroid(() => {
      if (this.state() === 'failed') this.skipped.emit();
    });
  }

  leave(): void {
    if (!this.isInFront) return;
    this.isInFront = false;
    this.backButton.unsubscribeAndroidBackPrevent();
    this.setLoading(false);
  }

  protected handleComponentEvent(event: ComponentEvent): void {
    if (event.kind === 'loading') {
      this.setLoading(event.isLoading);
      if (!event.isLoading) selectors.forEach(setDefaultClassOnSelection);
    }
    if (event.kind === 'message') this.banner().show(event.type, this.translate.instant(event.text || ' '));
    if (event.kind === 'documentAdded') this.banner().hideAlert();
  }

  /**
   * Shows or hides the loading overlay. Repeated reports of the same state are ignored, because the overlay counts its
   * callers.
   */
  private setLoading(isWaiting: boolean): void {
    if (isWaiting === this.isWaiting || (isWaiting && !this.isInFront)) return;
    this.isWaiting = isWaiting;
    if (isWaiting) this.loading.showLoading();
    else this.loading.hideLoading();
  }
}

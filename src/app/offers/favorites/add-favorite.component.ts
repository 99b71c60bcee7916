/*
 * Lets the customer enter a number for the free slot that the previous page handed over, and
 * registers it through `FavoriteNumberService`. The number form calls `register` and gets back an
 * error text, or undefined if it has nothing to show. After a registration the page publishes
 * 'favorite_added', returns to the previous route and shows the outcome there.
 */
import { Component, inject } from '@angular/core';
import type { ViewWillEnter } from '@ionic/angular/common';
import { IonContent } from '@ionic/angular/ion-content';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { CountryService } from '@core/accounts/country.service';
import { failureText } from '@core/api/failure-text';
import { EventEmitService } from '@core/events/event-emit.service';
import { EventsService } from '@core/events/events.service';
import { HeaderService } from '@core/events/header.service';
import { getLabel } from '@core/format/values';
import { LayoutService } from '@core/ui/layout.service';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { pageData, trackInView } from '@core/ui/page-entry';
import { NavigateWebBackComponent } from '@shared/navigate-web-back/navigate-web-back.component';
import { NumberFormComponent } from '../other-number/number-form.component';
import { FavoriteNumberService } from './favorite-number.service';
import { freeSlotHandOver } from './free-slot';

/**
 * `FAILED` and `ADDED` are translation keys, whereas `UNKNOWN` is a finished text that is shown as
 * it stands.
 */
const FAILED = 'THIRDPARTY.ERROR';
const ADDED = 'NUMEROS_FAVORITOS.SUCCESS';
const UNKNOWN = 'No recibimos respuesta. Revisa en tu lista si el número ya está antes de añadirlo otra vez.';

/** Page on which the customer adds a favourite number to a free slot of their plan. */
@Component({
  selector: 'kelda-add-favorite',
  imports: [IonContent, NavigateWebBackComponent, NumberFormComponent, TranslatePipe],
  template: `
    <ion-content>
      <div class="page narrow">
        @if (isDesktop()) {
          <kelda-navigate-web-back canDisableBackRedirection (actionOnBackClick)="goBack()" />
          <h1>{{ title | translate }}</h1>
        }
        <kelda-number-form
          idStart="favoritosDataThirdParty"
          [description]="description"
          [field]="field"
          [actions]="slot.form.config?.actions"
          [send]="register"
          (cancelled)="goBack()"
          (focusin)="start($event)"
        />
      </div>
    </ion-content>
  `,
})
export class AddFavoriteComponent implements ViewWillEnter {
  private readonly country = inject(CountryService);
  private readonly eventEmit = inject(EventEmitService);
  private readonly events = inject(EventsService);
  private readonly header = inject(HeaderService);
  private readonly loading = inject(LoadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly service = inject(FavoriteNumberService);
  private readonly translate = inject(TranslateService);
  protected readonly isDesktop = inject(LayoutService).isDesktop;

  /**
   * Read once, when the page is created. The form's texts, its field and the route for going back
   * all come from this slot.
   */
  protected readonly slot = pageData(freeSlotHandOver)();
  private readonly form = this.slot.form.config?.form?.registerFavorite;
  protected readonly title = 'NUMEROS_FAVORITOS.CONFIG_TITLE';
  protected readonly description = getLabel(this.form?.description);
  protected readonly field = this.form?.msisdn;
  private isStarted = false;
  private readonly isInView = trackInView();

  ionViewWillEnter(): void {
    this.header.showPageTitle(this.title, this.slot.previousRoute);
  }

  /** Reports to analytics when the customer enters the number field for the first time. */
  protected start({ target }: Event): void {
    // `focusin` bubbles up from everything in the form, so focus on a button is ignored, and so is
    // any later focus on the field.
    if (this.isStarted || !(target instanceof HTMLInputElement)) return;
    this.isStarted = true;
    this.service.report('Favorite Add Configuration Started');
  }

  /**
   * An arrow function in a field, because the template passes it to the form as a value and it
   * must keep its `this`.
   */
  protected readonly register = async (phoneNo: string): Promise<string | undefined> => {
    try {
      const end = await this.loading.during('third-party-recharge-1', () => this.service.register(this.slot, phoneNo));
      // Without a result there is nothing to announce, so the page stays open and shows no
      // message.
      if (!end) return undefined;
      // Published before the check below, so that the list of favourites reloads even if the
      // customer has left this page.
      this.events.publish('favorite_added');
      // If the customer has already left, going back would move them away from the page they are
      // on now.
      if (!this.isInView()) return undefined;
      // Goes back before showing the alert, because this page's template has no alert component.
      await this.goBack();
      // `isKnown` separates a confirmed registration from one whose outcome is unclear, which gets
      // a warning to look at the list first. An empty text, as in countries other than Bolivia,
      // falls back to the general message.
      if (end.isKnown) this.eventEmit.showAlert(this.inBolivia(end.text) || this.translate.instant(ADDED), 'success');
      else this.eventEmit.showAlert(UNKNOWN, 'warning');
      return undefined;
    } catch (failure) {
      return this.inBolivia(failureText(failure, FAILED)) || FAILED;
    }
  };

  protected async goBack(): Promise<void> {
    await this.navigator.backTo(this.slot.previousRoute);
  }

  /**
   * Returns `text`, the back end's message that the number was added or refused, but only in Bolivia. In other
   * countries, returns an empty text, because their messages aren't written for customers.
   */
  private inBolivia(text: string): string {
    return this.country.countryCode === 'BO' ? text : '';
  }
}

import { Injectable } from '@angular/core';
import { Observable, Subject } from 'rxjs';

/** What the page below the tabs wants of the header. Each record describes the whole header. */
export interface HeaderProperties {
  shouldShowBackButton?: boolean;
  previousRoute?: string;
  showSimpleHeader?: boolean;
  titleHeader?: string;
  /** The title is a translation key. */
  isTranslationRequired?: boolean;
  hideSimpleHeaderForDesktop?: boolean;
  showModalPopupHeader?: boolean;
}

@Injectable({ providedIn: 'root' })
export class HeaderService {
  private readonly properties = new Subject<HeaderProperties>();
  readonly propertiesObserver$: Observable<HeaderProperties> = this.properties.asObservable();

  setHeaderProperties(properties: HeaderProperties): void {
    this.properties.next(properties);
  }

  /** For a page below a tab: its title, which is a key, and the way back. Wide screens have both in the page itself. */
  showPageTitle(titleHeader: string, previousRoute?: string): void {
    this.setHeaderProperties({
      shouldShowBackButton: true,
      showSimpleHeader: true,
      titleHeader,
      isTranslationRequired: true,
      hideSimpleHeaderForDesktop: true,
      previousRoute,
    });
  }
}

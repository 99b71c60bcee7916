import { Injectable } from '@angular/core';
import { Observable, Subject } from 'rxjs';

/**
 * Describes the header of a page below a tab. Each record describes the whole header, so it replaces the previous one.
 */
export interface HeaderProperties {
  shouldShowBackButton?: boolean;
  previousRoute?: string;
  showSimpleHeader?: boolean;
  titleHeader?: string;
  /** True if `titleHeader` is a translation key. */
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

  /**
   * Shows the title of a page below a tab (a translation key) and its back button in the header. On wide screens the
   * page itself shows both.
   */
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

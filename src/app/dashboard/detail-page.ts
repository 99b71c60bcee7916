import { ElementRef, effect, inject, signal } from '@angular/core';
import { HeaderService } from '@core/events/header.service';
import { PageService } from '@core/ui/page.service';

/**
 * Sets the titles of a page below a tab: `windowTitle` for the browser's window and `title` for the header. `title` may
 * change when the page's data arrive. Both are set only while the page is the open one. If `previousRoute` is missing,
 * the back button opens the previous page.
 */
export function detailPage(windowTitle: string, title: () => string, previousRoute?: () => string | undefined): void {
  const header = inject(HeaderService);
  const page = inject(PageService);
  const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const isInFront = signal(false);
  element.addEventListener('ionViewWillEnter', () => isInFront.set(true));
  element.addEventListener('ionViewWillLeave', () => isInFront.set(false));
  effect(() => {
    if (!isInFront()) return;
    page.setPageTitle(windowTitle);
    header.showPageTitle(title(), previousRoute?.());
  });
}

import { ElementRef, effect, inject, signal } from '@angular/core';
import { HeaderService } from '@core/events/header.service';
import { PageService } from '@core/ui/page.service';

/**
 * Names a page below a tab in its header and in the browser's window. The title in the header may come with the
 * page's data; once the page was left it changes nothing there. Without a `previousRoute` the way back leads to the
 * page before.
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

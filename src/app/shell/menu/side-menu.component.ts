import { Component, effect, inject, signal, viewChild } from '@angular/core';
import { IonMenu } from '@ionic/angular/ion-menu';
import { UserInfoService } from '@core/session/user-info.service';
import { LayoutService } from '@core/ui/layout.service';
import { ProfileMenuService } from '@shared/header/profile-menu.service';
import { MenuComponent } from './menu.component';

/** Side menu. The root component loads its code when the menu is first opened. */
@Component({
  selector: 'kelda-side-menu',
  imports: [IonMenu, MenuComponent],
  templateUrl: './side-menu.component.html',
  styleUrl: './side-menu.component.scss',
})
export class SideMenuComponent {
  protected readonly isDesktop = inject(LayoutService).isDesktop;
  protected readonly menu = inject(ProfileMenuService);
  protected readonly userInfo = inject(UserInfoService).userInfo;
  private readonly drawer = viewChild.required(IonMenu);
  /**
   * Whether the side menu contains its entries. They are removed only after the menu has closed, so that they stay
   * visible during the animation.
   */
  protected readonly isDrawn = signal(false);
  private opener: Element | null = null;
  private opening: Promise<unknown> = Promise.resolve();

  constructor() {
    effect(() => {
      const drawer = this.drawer();
      if (!this.menu.isOpen() || !this.menu.isOffered()) return void this.close(drawer);
      this.isDrawn.set(true);
      this.opener = document.activeElement;
      // Enable the side menu, because the end of the previous session may have disabled it.
      drawer.disabled = false;
      this.opening = Promise.all([this.opening, drawer.open()]);
    });
  }

  private async close(drawer: IonMenu): Promise<void> {
    // Wait until the menu is open, because it ignores `close` while it is opening.
    await this.opening;
    // Close the side menu only if it is open, because closing it moves the focus away from the page.
    if (await drawer.isOpen()) await drawer.close();
  }

  /**
   * Moves the focus from the last button of the side menu to the first when the user presses the Tab key. The framework
   * would keep it on the last one.
   */
  protected focusFirstAfterLast(event: Event): void {
    const buttons = (event.currentTarget as Element).querySelectorAll('button');
    if (event.target !== buttons[buttons.length - 1]) return;
    event.preventDefault();
    buttons[0]?.focus();
  }

  /**
   * After the side menu has closed, returns the focus to the button that opened it, unless an alert or a new page has
   * the focus by now.
   */
  protected onClosed(): void {
    this.menu.isOpen.set(false);
    this.isDrawn.set(false);
    if (document.activeElement === document.body && this.opener instanceof HTMLElement) this.opener.focus();
  }
}

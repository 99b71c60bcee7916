import { Component, effect, inject, signal, viewChild } from '@angular/core';
import { IonMenu } from '@ionic/angular/ion-menu';
import { UserInfoService } from '@core/session/user-info.service';
import { LayoutService } from '@core/ui/layout.service';
import { ProfileMenuService } from '@shared/header/profile-menu.service';
import { MenuComponent } from './menu.component';

/** The drawer at the end side. The root component loads it when it is first opened. */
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
  /** The drawer keeps its content while it closes. */
  protected readonly isDrawn = signal(false);
  private opener: Element | null = null;
  private opening: Promise<unknown> = Promise.resolve();

  constructor() {
    effect(() => {
      const drawer = this.drawer();
      // A drawer that is still opening takes no other order.
      if (!this.menu.isOpen() || !this.menu.isOffered()) return void this.opening.then(() => drawer.close());
      this.isDrawn.set(true);
      this.opener = document.activeElement;
      // The end of a session disables it.
      drawer.disabled = false;
      this.opening = Promise.all([this.opening, drawer.open()]);
    });
  }

  /** After the last button comes the first; the drawer's own trap would give the last one again. */
  protected goRound(event: Event): void {
    const buttons = (event.currentTarget as Element).querySelectorAll('button');
    if (event.target !== buttons[buttons.length - 1]) return;
    event.preventDefault();
    buttons[0]?.focus();
  }

  /** Keyboard users go on where they were, unless a question or a new page has the focus by now. */
  protected onClosed(): void {
    this.menu.isOpen.set(false);
    this.isDrawn.set(false);
    if (document.activeElement === document.body && this.opener instanceof HTMLElement) this.opener.focus();
  }
}

import { Component, effect, inject, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationStart, Router } from '@angular/router';
import { IonMenu } from '@ionic/angular/ion-menu';
import { filter } from 'rxjs';
import { UserInfoService } from '@core/session/user-info.service';
import { LayoutService } from '@core/ui/layout.service';
import { ProfileMenuService } from '@shared/header/profile-menu.service';
import { MenuComponent } from './menu.component';

/**
 * The drawer at the end side. The root component draws it when it is first opened:
 * `@defer (when menu.isOpen()) { <kelda-side-menu /> }`
 */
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
  private opener: Element | null = null;
  private opening: Promise<unknown> = Promise.resolve();

  constructor() {
    effect(() => {
      if (!this.menu.isOpen()) return;
      const drawer = this.drawer();
      if (!this.menu.isOffered()) return void drawer.close();
      this.opener = document.activeElement;
      // The end of a session disables it.
      drawer.disabled = false;
      this.opening = Promise.all([this.opening, drawer.open()]);
    });
    inject(Router)
      .events.pipe(
        filter((event) => event instanceof NavigationStart),
        takeUntilDestroyed(),
      )
      // A drawer that is still opening takes no other order.
      .subscribe(() => void this.opening.then(() => this.drawer().close()));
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
    if (document.activeElement === document.body && this.opener instanceof HTMLElement) this.opener.focus();
  }
}

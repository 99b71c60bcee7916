import { Component, computed, inject } from '@angular/core';
import { SETTINGS } from '@core/settings';
import { LayoutService } from '@core/ui/layout.service';

/** The operator's logo in a header. Guatemala's is a wide one. */
@Component({
  selector: 'kelda-logo',
  template: `<img class="kelda-logo-image" [class.kelda-gt-logo]="isWide" [src]="source()" alt="Norvo" />`,
  styles: `
    :host {
      display: flex;
      align-items: center;
    }

    img {
      width: 50px;
      height: 36px;
      object-fit: contain;
    }

    @media (min-width: 769px) {
      img {
        width: 96px;
        height: 41px;
      }

      .kelda-gt-logo {
        width: 136px;
      }
    }
  `,
})
export class LogoComponent {
  protected readonly isWide = inject(SETTINGS).countryCode === 'GT';
  private readonly isDesktop = inject(LayoutService).isDesktop;
  protected readonly source = computed(() => {
    const desktopLogo = this.isWide ? 'norvo-en-linea-back-white' : 'kelda-logo';
    return `assets/imgs/norvo-logo/${this.isDesktop() ? desktopLogo : 'norvo-logo'}.svg`;
  });
}

import { Component, computed, inject } from '@angular/core';
import type { CountryCode } from '@core/names/countries';
import { SETTINGS } from '@core/settings';
import { LayoutService } from '@core/ui/layout.service';

/** Returns the address of the app's logo. In Guatemala the app has another name, and therefore another logo. */
const appLogo = (country: CountryCode): string =>
  `assets/imgs/norvo-logo/${country === 'GT' ? 'norvo-en-linea-back-white' : 'kelda-logo'}.svg`;

/** Operator's logo in a header. In Guatemala the logo is wider. */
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
  private readonly country = inject(SETTINGS).countryCode;
  protected readonly isWide = this.country === 'GT';
  private readonly isDesktop = inject(LayoutService).isDesktop;
  protected readonly source = computed(() =>
    this.isDesktop() ? appLogo(this.country) : 'assets/imgs/norvo-logo/norvo-logo.svg',
  );
}

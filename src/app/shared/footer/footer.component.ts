import { Component, inject } from '@angular/core';
import { BrowserService } from '@core/browser/browser.service';

/** Footer of the pages outside the tabs. */
@Component({
  selector: 'kelda-footer',
  template: `
    <footer>
      <span>© {{ year }} Norvo. Todos los derechos reservados.</span>
      <button type="button" class="link-button" (click)="openWebview()">Términos y Condiciones</button>
    </footer>
  `,
  styles: `
    footer {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: center;
      column-gap: var(--space-4);
      padding: var(--space-4);
      color: var(--color-muted);
      font-size: var(--text-small);
    }
  `,
})
export class FooterComponent {
  private readonly browser = inject(BrowserService);
  /**
   * Read once when the footer is created, so a footer that stays open over New Year keeps the old
   * year until it is created again.
   */
  protected readonly year = new Date().getFullYear();

  protected openWebview(): void {
    void this.browser.openTermsandConditions();
  }
}

import { Component, inject } from '@angular/core';
import { ZendeskService } from '@core/help/zendesk.service';
import { CountBadgeComponent } from './count-badge.component';

/** Opens the help chat or the help centre, and shows how many chat messages are unread. */
@Component({
  selector: 'kelda-help-button',
  imports: [CountBadgeComponent],
  template: `
    @if (!help.isZendeskHelpUrlNull()) {
      <button type="button" id="showZendeskWidget" class="icon-button" (click)="help.openZendeskORHelp()">
        <img [src]="help.help.help_icon || 'assets/imgs/help.svg'" alt="Ayuda" />
        <kelda-count-badge [count]="help.unreadMessagesCount()" />
      </button>
    }
  `,
  styleUrl: './header-button.scss',
  host: { class: 'always-usable' },
})
export class HelpButtonComponent {
  protected readonly help = inject(ZendeskService);
}

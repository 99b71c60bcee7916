import { Component, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import type { ShownSection } from './shown-sections';

const icons: Record<string, string> = {
  preplan: 'preplan',
  'megapack-internet': 'megapacks',
  'megapacks-internet': 'megapacks',
  call: 'phone',
  'minutes-sms': 'phone',
  minutos: 'phone',
  roaming: 'globe',
  'roaming-long-distance': 'globe',
  internet: 'internet',
  recharges: 'recargas',
  recargas: 'recargas',
  gift: 'gift',
};

/** Buttons that open the sections of the catalogue. */
@Component({
  selector: 'kelda-floating-tabs',
  imports: [TranslatePipe],
  template: `
    @for (section of sections(); track $index) {
      @let isActive = section.class === activeTab();
      <button type="button" [attr.aria-current]="isActive || null" (click)="switchTab.emit(section)">
        <!--
          Load both icons of each section, for open and closed, because the connection may be lost when the user opens
          another section.
        -->
        @for (active of [false, true]; track active) {
          @if (getImage(active, section.class); as image) {
            <img class="icon" [src]="image" [hidden]="active !== isActive" alt="" />
          }
        }
        <span>{{ section.label && (section.label | translate) }}</span>
      </button>
    }
  `,
  styleUrl: './floating-tabs.component.scss',
  host: { role: 'navigation', 'aria-label': 'Categorías' },
})
export class FloatingTabsComponent {
  readonly sections = input.required<readonly ShownSection[]>();
  /** Key of the open section (`ShownSection.class`). */
  readonly activeTab = input<string>();
  readonly switchTab = output<ShownSection>();

  protected getImage(isActive: boolean, sectionClass: string): string | undefined {
    if (!Object.hasOwn(icons, sectionClass)) return undefined;
    return `assets/tab-view/${icons[sectionClass]}${isActive ? '-active' : ''}.png`;
  }
}

/*
 * Turns the template's data into the description of a web component, and shows that component in
 * place or as a menu row. If the data yield no description, nothing is drawn. The row opens a page
 * below the current tab and hands over the description as query parameters, while a component
 * shown in place reports failures and messages through events.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { Router } from '@angular/router';
import { EventEmitService } from '@core/events/event-emit.service';
import { RouteNames } from '@core/names/routes';
import { ownPageName } from '@core/ui/own-page';
import { type ComponentEvent, remoteComponentOf } from '@shared/remote-component/remote-component';
import { RemoteComponentComponent } from '@shared/remote-component/remote-component.component';
import { MenuRowComponent } from '../menu-row/menu-row.component';

/**
 * Widget that shows a web component of the operator. On the tab "Más" it is a menu entry that opens the component's
 * page.
 */
@Component({
  selector: 'kelda-web',
  imports: [MenuRowComponent, RemoteComponentComponent],
  template: `
    @if (component(); as component) {
      @if (isListView()) {
        <kelda-menu-row buttonId="openWebComponent" [icon]="icon()" [text]="component.title" (chosen)="open()" />
      } @else if (!hasFailed()) {
        <kelda-remote-component
          [component]="component"
          isTrusted
          (failed)="hasFailed.set(true)"
          (componentEvent)="handleComponentEvent($event)"
        />
      }
    }
  `,
  styles: `
    kelda-remote-component {
      display: block;
      margin-bottom: var(--space-4);
    }
  `,
})
export class WebComponent {
  private readonly eventEmit = inject(EventEmitService);
  private readonly pageName = ownPageName();
  private readonly router = inject(Router);

  readonly data = input<Record<string, unknown> | null>();
  readonly isListView = input(false);

  protected readonly component = computed(() => remoteComponentOf(this.data()));
  protected readonly icon = computed(() => this.data()?.['icon']);
  /** True if the web component could not be loaded. Only this widget disappears then. */
  protected readonly hasFailed = signal(false);

  protected open(): void {
    const { title, tagHtml, slug } = this.component() ?? {};
    // Only the path is kept: '/home/tab?x=1' becomes '/home/tab', and the new page is added below
    // it.
    const tab = this.router.url.split('?')[0];
    // The router encodes the path again, so it is decoded first; otherwise '%20' would turn into
    // '%2520'. Parameters that are undefined don't appear in the address.
    void this.router.navigate([decodeURI(tab), RouteNames.masterDetail], { queryParams: { title, tagHtml, slug } });
  }

  protected handleComponentEvent(event: ComponentEvent): void {
    // Other kinds of events are ignored here; a failure to load arrives through the separate
    // output `failed`.
    if (event.kind === 'message') this.eventEmit.showAlert(event.text, event.type, this.pageName);
  }
}

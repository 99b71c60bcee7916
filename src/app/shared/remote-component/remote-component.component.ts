import {
  Component,
  DestroyRef,
  ElementRef,
  booleanAttribute,
  effect,
  inject,
  input,
  output,
  untracked,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, Router } from '@angular/router';
import { filter, firstValueFrom, from, map, race, timer } from 'rxjs';
import { DynamicScriptLoaderService } from '@core/browser/dynamic-script-loader.service';
import { canReachHost, connectionFailure } from '@core/ui/lazy-code';
import { pagePart } from '@core/ui/page-parts';
import { NetworkInfo } from '@platform/device-info';
import type { ComponentFamily, RemoteComponent, ElementEvent, ComponentEvent } from './remote-component';
import { RemoteComponentEventService } from './remote-component-event.service';
import { type ComponentParams, RemoteComponentParamsService } from './remote-component-params.service';

/** Matches the name of a custom element. Elements of the app's own framework are no remote components. */
const customElement = /^(?!ion-|kelda-)[a-z][a-z\d]*(-[a-z\d]+)+$/;

/** Milliseconds after which a script counts as missing, because a request may hang for minutes. */
const LONGEST_LOAD = 30_000;

/** Milliseconds after which a loaded script counts as missing if it hasn't defined its element. */
const LONGEST_WAIT = 10_000;

/**
 * Shows a web component that the operator serves. This host creates the element, listens to its events, and removes it
 * at the end.
 *
 *     <kelda-remote-component [component]="component" (componentEvent)="handleComponentEvent($event)" (failed)="isMissing.set(true)" />
 */
@Component({
  selector: 'kelda-remote-component',
  template: '',
  styles: ':host { display: block; }',
})
export class RemoteComponentComponent {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly events = inject(RemoteComponentEventService);
  private readonly network = inject(NetworkInfo);
  private readonly params = inject(RemoteComponentParamsService);
  private readonly router = inject(Router);
  private readonly scripts = inject(DynamicScriptLoaderService);

  readonly component = input.required<RemoteComponent>();
  /** Data for this remote component only, in addition to the data for its kind (`family`). */
  readonly parameters = input<ComponentParams>({});
  readonly family = input<ComponentFamily>('account');
  /**
   * True if the component's element name and script address come from the app itself or from the account's template,
   * not from a link. Only then does the component receive the refresh token.
   */
  readonly isTrusted = input(false, { transform: booleanAttribute });

  readonly shown = output();
  /**
   * Emits when the component can't be loaded. Doesn't emit while the device has no connection, because the component
   * then loads later.
   */
  readonly failed = output();
  readonly componentEvent = output<ComponentEvent>();

  private readonly part = pagePart(() => this.load(this.component()));
  private turn = 0;
  private listening?: AbortController;

  constructor() {
    effect(() => {
      const component = this.component();
      // Read the additional data for the web component in this effect, so that its element is created again when they
      // change.
      this.parameters();
      untracked(() => void this.load(component));
    });
    this.router.events
      .pipe(
        filter((event) => event instanceof NavigationEnd),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.refreshWhenAsked());
    inject(DestroyRef).onDestroy(() => this.clear());
  }

  private async load(component: RemoteComponent): Promise<void> {
    this.clear();
    const { turn } = this;
    const { tagHtml, slug, scriptUrl } = component;
    const name = tagHtml.toLowerCase();
    const isThere =
      customElement.test(name) &&
      (await within(LONGEST_LOAD, this.scripts.loadComponent(scriptUrl, `${slug}_script`))) &&
      // Wait until the element is defined, because a script may load without defining it.
      (await within(LONGEST_WAIT, customElements.whenDefined(name)));
    if (turn !== this.turn) return;
    if (!isThere) {
      const reason = (await canReachHost(this.network)) ? undefined : connectionFailure;
      if (turn === this.turn && this.part.failed(reason) === 'answer') this.failed.emit();
      return;
    }

    const element = document.createElement(tagHtml);
    this.passData(element);
    this.listenTo(element, component);
    this.part.loaded();
    // Emit `shown` before the element is added: the element may at once send an event that says that it is still
    // loading.
    this.shown.emit();
    this.host.append(element);
  }

  /**
   * Makes the component load its data again if the page's address contains `force_update`, and names this component in
   * `tagHtml`.
   */
  private refreshWhenAsked(): void {
    const { tagHtml, force_update: isAsked } = this.router.routerState.snapshot.root.queryParams;
    if (!isAsked || String(tagHtml).toLowerCase() !== this.component().tagHtml.toLowerCase()) return;
    this.refresh();
  }

  /** Loads all missing content of the page, including this component. */
  loadMissing(): void {
    this.part.loadMissing();
  }

  /** Makes the component load its data again. */
  refresh(): void {
    const element = this.host.firstElementChild;
    if (!element) return;
    if (this.family() === 'premium') this.passData(element);
    else element.setAttribute('refresh-wc', String(Date.now()));
  }

  private passData(element: Element): void {
    const properties = this.params.propertiesOf(this.family(), this.component(), this.parameters(), this.isTrusted());
    Object.assign(element, properties);
  }

  private listenTo(element: HTMLElement, component: RemoteComponent): void {
    this.listening = new AbortController();
    const { signal } = this.listening;
    for (const [name, handler] of Object.entries(this.events.handlers[this.family()])) {
      const handleEvent = (event: Event) => {
        const detail = ((event as CustomEvent<ElementEvent | null>).detail ?? {}) as ElementEvent;
        handler?.(detail, component, (componentEvent) => this.componentEvent.emit(componentEvent));
      };
      element.addEventListener(name, handleEvent, { signal });
    }
  }

  private clear(): void {
    this.turn++;
    this.listening?.abort();
    this.host.replaceChildren();
  }
}

/** Resolves with true if `work` resolves with a result within the given time, and otherwise with false. */
function within(milliseconds: number, work: Promise<unknown>): Promise<boolean> {
  return firstValueFrom(race(from(work), timer(milliseconds)).pipe(map(Boolean)));
}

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
import { reachesHost, unconnected } from '@core/ui/app-code';
import { pagePart } from '@core/ui/page-parts';
import { NetworkInfo } from '@platform/device-info';
import type { ComponentFamily, RemoteComponent, RemoteEvent, RemoteNews } from './remote-component';
import { RemoteComponentEventService } from './remote-component-event.service';
import { type ComponentParams, RemoteComponentParamsService } from './remote-component-params.service';

/** A custom element's name; those of the app's own framework are no remote components. */
const customElement = /^(?!ion-|kelda-)[a-z][a-z\d]*(-[a-z\d]+)+$/;

/** Milliseconds until a script counts as missing: a request may hang for minutes. */
const LONGEST_LOAD = 30_000;

/** Those that it may take to fetch the rest of itself. */
const PATIENCE = 10_000;

/**
 * Shows a web component that the operator serves. The element is this host's own: it is made here, heard here
 * alone, and goes with the host.
 *
 *     <kelda-remote-component [component]="component" (news)="hear($event)" (failed)="isMissing.set(true)" />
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
  /** What the component is told beside what the app tells every one. */
  readonly parameters = input<ComponentParams>({});
  readonly family = input<ComponentFamily>('account');
  /** The account's template or the app named the element, not an address. */
  readonly isTrusted = input(false, { transform: booleanAttribute });

  readonly shown = output();
  /** Without a connection it is still on its way. */
  readonly failed = output();
  readonly news = output<RemoteNews>();

  private readonly part = pagePart(() => this.load(this.component()));
  private turn = 0;
  private listening?: AbortController;

  constructor() {
    effect(() => {
      const component = this.component();
      // Told another thing, an element starts anew.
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
      // A script may load well, and know nothing of the element.
      (await within(PATIENCE, customElements.whenDefined(name)));
    if (turn !== this.turn) return;
    if (!isThere) {
      const reason = (await reachesHost(this.network)) ? undefined : unconnected;
      if (turn === this.turn && this.part.failed(reason) === 'answer') this.failed.emit();
      return;
    }

    const element = document.createElement(tagHtml);
    this.tell(element);
    this.listenTo(element, component);
    this.part.loaded();
    // Before the element's own news, which may be that it is still loading.
    this.shown.emit();
    this.host.append(element);
  }

  /** An address can ask all components of a tag to load again. */
  private refreshWhenAsked(): void {
    const { tagHtml, force_update: isAsked } = this.router.routerState.snapshot.root.queryParams;
    if (!isAsked || String(tagHtml).toLowerCase() !== this.component().tagHtml.toLowerCase()) return;
    this.refresh();
  }

  /** One tap asks for all that the page lacks. */
  loadMissing(): void {
    this.part.loadMissing();
  }

  /** What was pulled down wants fresh figures. */
  refresh(): void {
    const element = this.host.firstElementChild;
    if (!element) return;
    if (this.family() === 'premium') this.tell(element);
    else element.setAttribute('refresh-wc', String(Date.now()));
  }

  private tell(element: Element): void {
    const given = this.params.propertiesOf(this.family(), this.component(), this.parameters(), this.isTrusted());
    Object.assign(element, given);
  }

  private listenTo(element: HTMLElement, component: RemoteComponent): void {
    this.listening = new AbortController();
    const { signal } = this.listening;
    for (const [name, handler] of Object.entries(this.events.handlers[this.family()])) {
      const hear = (event: Event) => {
        const detail = ((event as CustomEvent<RemoteEvent | null>).detail ?? {}) as RemoteEvent;
        handler?.(detail, component, (news) => this.news.emit(news));
      };
      element.addEventListener(name, hear, { signal });
    }
  }

  private clear(): void {
    this.turn++;
    this.listening?.abort();
    this.host.replaceChildren();
  }
}

/** Whether the work ends well in that many milliseconds. */
function within(milliseconds: number, work: Promise<unknown>): Promise<boolean> {
  return firstValueFrom(race(from(work), timer(milliseconds)).pipe(map(Boolean)));
}

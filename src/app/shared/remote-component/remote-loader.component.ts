/*
 * Surrounds a remote component with what the user sees while it isn't there: an outline during
 * loading, and an error text with a retry button after a failure. Two flags drive the template,
 * and the outputs `shown` and `failed` of the inner component settle both. The inner component
 * stays in the template in every state, because it does the loading itself and a retry goes
 * through it.
 */
import { Component, input, linkedSignal, output, viewChild } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { OutlineComponent } from '@shared/outline/outline.component';
import type { ComponentFamily, RemoteComponent, ComponentEvent } from './remote-component';
import type { ComponentParams } from './remote-component-params.service';
import { RemoteComponentComponent } from './remote-component.component';

/** Remote component with a placeholder while it loads, and a message with a retry button if that fails. */
@Component({
  selector: 'kelda-remote-loader',
  imports: [OutlineComponent, RemoteComponentComponent, TranslatePipe],
  template: `
    @if (isLoading()) {
      <kelda-outline />
    }
    @if (hasFailed()) {
      <div class="missing">
        <p role="alert">{{ 'ERROR_MESSAGES.DEFAULT_ERROR_MSG' | translate }}</p>
        <button type="button" id="loadComponentAgain" class="link-button" (click)="tryAgain()">
          {{ 'OFFLINE_SCREEN.BUTTON' | translate }}
        </button>
      </div>
    }
    <kelda-remote-component
      [class.waiting]="isLoading()"
      [component]="component()"
      [family]="family()"
      [parameters]="parameters()"
      (shown)="isLoading.set(false); hasFailed.set(false)"
      (failed)="isLoading.set(false); hasFailed.set(true)"
      (componentEvent)="handleComponentEvent($event)"
    />
  `,
  styles: `
    :host {
      display: block;
    }

    .missing {
      text-align: center;
    }

    .waiting {
      display: none;
    }
  `,
})
export class RemoteLoaderComponent {
  readonly component = input.required<RemoteComponent>();
  readonly family = input.required<ComponentFamily>();
  readonly parameters = input<ComponentParams>({});
  readonly componentEvent = output<ComponentEvent>();

  private readonly remote = viewChild.required(RemoteComponentComponent);
  /**
   * Both flags return to their first values when `component` changes, so a new component starts
   * with the outline and without the old error.
   */
  protected readonly isLoading = linkedSignal({ source: this.component, computation: () => true });
  protected readonly hasFailed = linkedSignal({ source: this.component, computation: () => false });

  refresh(): void {
    // After a failure the inner component holds no element, so its own `refresh` would do nothing.
    if (this.hasFailed()) this.tryAgain();
    else this.remote().refresh();
  }

  protected tryAgain(): void {
    this.isLoading.set(true);
    this.hasFailed.set(false);
    this.remote().loadMissing();
  }

  protected handleComponentEvent(event: ComponentEvent): void {
    // An event of the kind `loading` ends here. The inner component emits `shown` before it adds
    // the element, so a `loading` event that the element sends at once comes later and isn't
    // overwritten.
    if (event.kind === 'loading') this.isLoading.set(event.isLoading);
    else this.componentEvent.emit(event);
  }
}

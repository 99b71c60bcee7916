import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ApiErrorCardComponent } from '@shared/error-card/api-error-card.component';
import { OutlineComponent } from '@shared/outline/outline.component';
import type { WidgetLoader } from './widget-loader';

/** Frame of a widget: its title, and a placeholder or a message while it has no content. */
@Component({
  selector: 'kelda-widget-card',
  imports: [ApiErrorCardComponent, OutlineComponent, TranslatePipe],
  templateUrl: './widget-card.component.html',
  styleUrl: './widget-card.component.scss',
})
export class WidgetCardComponent {
  /** Loader of the widget's data. Undefined while the code of the widget is still loading. */
  readonly loader = input<WidgetLoader>();
  readonly heading = input('');
  /** Title of the widget until the back end sends one. */
  readonly name = input('');
  readonly headingId = input<string>();
  readonly icon = input('');
  /**
   * Emits when the user presses the button in the message that replaces missing content. The widget decides what the
   * button does.
   */
  readonly btnClick = output<void>();

  protected readonly title = computed(() => this.heading() || (this.loader()?.answer() ? '' : this.name()));
  protected readonly isLoading = computed(() => this.loader()?.isLoading() ?? true);
  protected readonly isHidden = computed(() => this.loader()?.noData() === 'hide');
  protected readonly noData = computed(() => {
    const noData = this.loader()?.noData();
    if (!noData || noData === 'hide' || this.isLoading()) return undefined;
    const value = this.heading() || this.name();
    return noData.title || !value ? noData : { ...noData, title: { value, show: true } };
  });
}

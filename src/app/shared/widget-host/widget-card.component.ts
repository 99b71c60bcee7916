import { Component, computed, input, output } from '@angular/core';
import { TranslatePipe } from '@ngx-translate/core';
import { ApiErrorCardComponent } from '@shared/error-card/api-error-card.component';
import { OutlineComponent } from '@shared/outline/outline.component';
import type { WidgetLoader } from './widget-loader';

/** The frame of a widget: its title, and what stands in for the content while there is none. */
@Component({
  selector: 'kelda-widget-card',
  imports: [ApiErrorCardComponent, OutlineComponent, TranslatePipe],
  templateUrl: './widget-card.component.html',
  styleUrl: './widget-card.component.scss',
})
export class WidgetCardComponent {
  /** Without one the widget itself is still on its way. */
  readonly loader = input<WidgetLoader>();
  readonly heading = input('');
  /** Stands in for a heading that only the answer brings, until it is there. */
  readonly name = input('');
  readonly headingId = input<string>();
  readonly icon = input('');
  /** What stands in for the content offers something that the widget itself does. */
  readonly btnClick = output<void>();

  protected readonly title = computed(() => this.heading() || (this.loader()?.answer() ? '' : this.name()));
  protected readonly isLoading = computed(() => this.loader()?.isLoading() ?? true);
  protected readonly isHidden = computed(() => this.loader()?.noData() === 'hide');
  protected readonly noData = computed(() => {
    const noData = this.loader()?.noData();
    return noData === 'hide' || this.isLoading() ? undefined : noData;
  });
}

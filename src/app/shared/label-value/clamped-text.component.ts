import { Component, ElementRef, afterRenderEffect, input, linkedSignal, signal, viewChild } from '@angular/core';

/** Text that is cut after two lines until the user unfolds it. */
@Component({
  selector: 'kelda-clamped-text',
  template: `
    <span #box class="text" [class.folded]="isFolded()">{{ text() }}</span>
    @if (isFolded() && isCut()) {
      <button type="button" (click)="isFolded.set(false)">... {{ moreLabel() }}</button>
    }
  `,
  styleUrl: './clamped-text.component.scss',
})
export class ClampedTextComponent {
  readonly text = input.required<string>();
  readonly moreLabel = input('');

  protected readonly isFolded = linkedSignal({ source: this.text, computation: () => true });
  protected readonly isCut = signal(false);
  private readonly box = viewChild.required<ElementRef<HTMLElement>>('box');

  constructor() {
    afterRenderEffect((onCleanup) => {
      this.text();
      const box = this.box().nativeElement;
      // Check whether the text is cut: at the start, when a hidden page is shown, and when the window is resized.
      const observer = new ResizeObserver(() => this.isCut.set(box.scrollHeight > box.clientHeight));
      observer.observe(box);
      onCleanup(() => observer.disconnect());
    });
  }
}

import { Injectable, Injector, inject } from '@angular/core';
import type { ModalOptions } from '@ionic/angular';
import { DataEventsService } from '../events/data-events.service';
import { PageVisitService, closeWithPage } from './page-visit.service';

export interface PageQuestion extends Omit<ModalOptions, 'component'> {
  /**
   * Component that asks the question. Pass a promise if its code has to be loaded first: if the user leaves the page
   * during that time, the question doesn't appear.
   */
  component: ModalOptions['component'] | Promise<ModalOptions['component']>;
  /** Called just before `component` appears above the page. */
  shown?: () => void;
}

/** Opens a component above the page. The framework's code for modals is loaded with the first one. */
@Injectable({ providedIn: 'root' })
export class ModalsService {
  private readonly dataEvents = inject(DataEventsService);
  private readonly pageVisit = inject(PageVisitService);
  private readonly injector = inject(Injector);

  /** Opens the component, which may inject `ModalController` to close itself. */
  async open(options: ModalOptions): Promise<HTMLIonModalElement> {
    const modal = await this.create(options);
    await modal.present();
    return modal;
  }

  /**
   * Asks a question above the open page. If the user leaves the page or the session ends, the question closes without
   * an answer. A caller that has to wait for something before it asks must read `leaveSignal` before the wait and pass
   * it as `page`, so that the question doesn't appear on the next page.
   */
  async ask<Answer>(
    { component, shown, ...options }: PageQuestion,
    page = this.pageVisit.leaveSignal,
  ): Promise<Answer | undefined> {
    const modal = await this.create({ ...options, component: await component });
    if (page.aborted) {
      modal.remove();
      return undefined;
    }
    this.dataEvents.setDataEvent('close_popup', false);
    shown?.();
    await modal.present();
    closeWithPage(modal, page);
    const { data } = await modal.onDidDismiss<Answer>();
    return page.aborted ? undefined : data;
  }

  private async create(options: ModalOptions): Promise<HTMLIonModalElement> {
    const { ModalController } = await import('@ionic/angular/modal-controller');
    const injector = Injector.create({ providers: [ModalController], parent: this.injector });
    return injector.get(ModalController).create(options);
  }
}

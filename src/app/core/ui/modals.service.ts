import { Injectable, Injector, inject } from '@angular/core';
import type { ModalOptions } from '@ionic/angular';
import { filter } from 'rxjs';
import { DataEventsService } from '../events/data-events.service';

/** Opens a component above the page. What draws a modal is fetched with the first one. */
@Injectable({ providedIn: 'root' })
export class ModalsService {
  private readonly dataEvents = inject(DataEventsService);
  private readonly injector = inject(Injector);

  /** Shows it. The component may inject `ModalController` to close itself. */
  async open(options: ModalOptions): Promise<HTMLIonModalElement> {
    const { ModalController } = await import('@ionic/angular/modal-controller');
    const injector = Injector.create({ providers: [ModalController], parent: this.injector });
    const modal = await injector.get(ModalController).create(options);
    await modal.present();
    return modal;
  }

  /** Asks something for the open page. It closes without an answer when that page is left or the session ends. */
  async ask<Answer>(options: ModalOptions): Promise<Answer | undefined> {
    this.dataEvents.setDataEvent('close_popup', false);
    const modal = await this.open(options);
    const leaving = this.dataEvents
      .getDataEvent('close_popup')
      .pipe(filter(Boolean))
      .subscribe(() => void modal.dismiss());
    const { data } = await modal.onDidDismiss<Answer>();
    leaving.unsubscribe();
    return data;
  }
}

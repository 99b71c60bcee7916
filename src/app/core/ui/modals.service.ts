import { Injectable, Injector, inject } from '@angular/core';
import type { ModalOptions } from '@ionic/angular';

/** Opens a component above the page. What draws a modal is fetched with the first one. */
@Injectable({ providedIn: 'root' })
export class ModalsService {
  private readonly injector = inject(Injector);

  /** Shows it. The component may inject `ModalController` to close itself. */
  async open(options: ModalOptions): Promise<HTMLIonModalElement> {
    const { ModalController } = await import('@ionic/angular/modal-controller');
    const injector = Injector.create({ providers: [ModalController], parent: this.injector });
    const modal = await injector.get(ModalController).create(options);
    await modal.present();
    return modal;
  }
}

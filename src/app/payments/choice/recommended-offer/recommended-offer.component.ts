import { Component, computed, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { ModalController } from '@ionic/angular/modal-controller';
import { isOffered, listOf } from '@core/format/values';
import type { RecommendedOffer } from '@core/records/offers';

/**
 * Proposes another package before the chosen one is paid. The modal closes with true if the customer takes it, and with
 * false otherwise.
 */
@Component({
  selector: 'kelda-recommended-offer',
  imports: [IonButton],
  templateUrl: './recommended-offer.component.html',
  styleUrl: './recommended-offer.component.scss',
})
export class RecommendedOfferComponent {
  private readonly modals = inject(ModalController);

  readonly config = input<RecommendedOffer['config']>();
  readonly data = input<RecommendedOffer['data']>();

  protected readonly isOffered = isOffered;
  protected readonly offer = computed(() => this.data()?.profiling);
  protected readonly images = computed(() => {
    const folder = this.config()?.imagePath?.url;
    const { show, tags } = this.offer()?.include ?? {};
    return folder && show ? listOf(tags?.imageName).map((name) => ({ name, address: `${folder}/${name}` })) : [];
  });
  protected readonly features = computed(() =>
    listOf(this.offer()?.features?.items).flatMap(({ value }) => (value ? [value] : [])),
  );

  protected confirm(): void {
    this.close(true);
  }

  protected cancel(): void {
    this.close(false);
  }

  private close(isTaken: boolean): void {
    // Ignore the error that occurs if the modal is already being closed.
    this.modals.dismiss(isTaken).catch(() => undefined);
  }
}

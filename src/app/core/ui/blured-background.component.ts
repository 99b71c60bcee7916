import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';

/** Lies over the app while the device asks who holds it. */
@Component({
  selector: 'kelda-blured-backgroud',
  imports: [IonContent],
  template: '<ion-content class="ion-padding page-contents" />',
})
export class BluredBackgroudComponent {}

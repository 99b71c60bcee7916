import { Component } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';

/** Covers the app while the device asks the user to identify themselves. */
@Component({
  selector: 'kelda-blured-backgroud',
  imports: [IonContent],
  template: '<ion-content class="ion-padding page-contents" />',
})
export class BluredBackgroudComponent {}

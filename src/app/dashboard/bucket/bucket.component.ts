/*
 * Displays one finished `Bucket` and calculates nothing, so its texts and share must be ready when
 * it is passed in.
 */
import { Component, input } from '@angular/core';
import { ProgressBarComponent } from '../progress-bar/progress-bar.component';
import type { Bucket } from './bucket';

@Component({
  selector: 'kelda-bucket',
  imports: [ProgressBarComponent],
  templateUrl: './bucket.component.html',
  styleUrl: './bucket.component.scss',
})
export class BucketComponent {
  readonly bucket = input.required<Bucket>();
}

import { Component, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationStart, Router } from '@angular/router';
import { TranslatePipe } from '@ngx-translate/core';
import { filter } from 'rxjs';
import { SurveyService } from '@core/analytics/survey.service';
import { AlertsService } from '@core/ui/alerts.service';
import { MenuRowComponent } from '../menu-row/menu-row.component';

/** Menu entry of the tab "Más" that opens the satisfaction survey. */
@Component({
  selector: 'kelda-medallia-link',
  imports: [MenuRowComponent, TranslatePipe],
  template: `
    <kelda-menu-row
      buttonId="openMedalliaForm"
      icon="assets/imgs/menu-list-imgs/pq-rs.png"
      [text]="'MORE_MENU.MEDALLIA_LINK' | translate"
      (chosen)="openSurvey()"
    />
  `,
})
export class MedalliaLinkComponent {
  private readonly alerts = inject(AlertsService);
  private readonly survey = inject(SurveyService);

  constructor() {
    // Report page changes made with the browser's back and forward buttons, because the survey service doesn't detect
    // them.
    inject(Router)
      .events.pipe(
        filter((event) => event instanceof NavigationStart && event.navigationTrigger === 'popstate'),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.survey.countPageView());
  }

  protected async openSurvey(): Promise<void> {
    try {
      await this.survey.openForm();
    } catch {
      await this.alerts.showToast('La encuesta no está disponible en este momento.');
    }
  }
}

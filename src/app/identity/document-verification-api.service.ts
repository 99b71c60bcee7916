import { Injectable, inject } from '@angular/core';
import { CountryService } from '@core/accounts/country.service';
import { address } from '@core/api/address';
import { KeldaApiService, answerOf } from '@core/api/kelda-api.service';
import type { BackendResponse } from '@core/records/backend';
import type { IdentificationDocument } from '@core/records/identity';

/** What the app back end says of an identity document that is to be verified. */
@Injectable({ providedIn: 'root' })
export class DocumentVerificationApiService {
  private readonly api = inject(KeldaApiService);
  private readonly country = inject(CountryService);

  /** The ways in which the document can be verified. */
  getMethods(document: IdentificationDocument): Promise<BackendResponse | undefined> {
    const url = `${this.api.getServerURL(true)}${this.pathOf(document)}/verificationmethods?_format=json`;
    return answerOf(
      this.api.getData(url, {
        errorEvent: 'Verify Document Methods',
        endpointLabel:
          '{hostName}/api/v2.0/user/document/{country}/{identification?.documentType}/{identification?.documentNumber}/verificationmethods?_format=json',
      }),
    );
  }

  private pathOf({ documentType, documentNumber, issuingCountry, documentAppCountry }: IdentificationDocument): string {
    const country = issuingCountry || documentAppCountry || this.country.countryCode;
    return address`/api/v2.0/user/document/${country}/${documentType ?? ''}/${documentNumber ?? ''}`;
  }
}

/*
 * Makes three requests about one identity document: for the verification methods, for the security
 * questions, and to send the answers. They share the method that builds the path but not the
 * server: the methods come from the app server, questions and answers use the content server. Each
 * result goes through `rejectBareRefusal` before the caller gets it.
 */
import { Injectable, inject } from '@angular/core';
import { CountryService } from '@core/accounts/country.service';
import { address } from '@core/api/address';
import { KeldaApiService } from '@core/api/kelda-api.service';
import { rejectBareRefusal } from '@core/api/verdict';
import type { BackendConfig, BackendResponse } from '@core/records/backend';
import type { IdentificationDocument } from '@core/records/identity';
import type {
  QuestionName,
  SecurityQuestions,
  VerificationMethods,
  VerificationResult,
} from '@core/records/verification';

type Answer<Config> = BackendResponse<VerificationResult, Config> | undefined;

/**
 * Shared by reading and sending, which use the same address. The braces are plain text and are not
 * filled in, so the label doesn't contain the document number.
 */
const questions = {
  endpointLabel:
    '{hostName}/api/v2.0/user/document/{country}/{documentType}/{documentNumber}/verification?_format=json',
};

/** Loads the ways to verify an identity document, and sends the user's answers to the security questions. */
@Injectable({ providedIn: 'root' })
export class DocumentVerificationApiService {
  private readonly api = inject(KeldaApiService);
  private readonly country = inject(CountryService);

  getMethods(document: IdentificationDocument): Promise<BackendResponse<unknown, VerificationMethods> | undefined> {
    const url = `${this.api.appServer}${this.pathOf(document)}/verificationmethods?_format=json`;
    const options = {
      errorEvent: 'Verify Document Methods',
      endpointLabel:
        '{hostName}/api/v2.0/user/document/{country}/{identification?.documentType}/{identification?.documentNumber}/verificationmethods?_format=json',
    };
    return rejectBareRefusal(this.api.getData(url, options));
  }

  getQuestions(document: IdentificationDocument): Promise<Answer<SecurityQuestions>> {
    const options = { ...questions, errorEvent: 'Verify Document Methods' };
    return rejectBareRefusal(this.api.getData(this.questionsOf(document), options));
  }

  sendAnswers(
    document: IdentificationDocument,
    answers: Partial<Record<QuestionName, string>>,
  ): Promise<Answer<BackendConfig>> {
    const options = { ...questions, errorEvent: 'Submit Safety Questions' };
    // The answers go to the address from which the questions were read, so the caller must pass
    // the same document as to `getQuestions`.
    return rejectBareRefusal(this.api.putData(this.questionsOf(document), answers, options));
  }

  /**
   * Returns the address of the security questions. In Colombia and Guatemala, the older content back end provides them.
   */
  private questionsOf(document: IdentificationDocument): string {
    return `${this.api.contentServer}${this.pathOf(document)}/verification?_format=json`;
  }

  private pathOf({ documentType, documentNumber, issuingCountry, documentAppCountry }: IdentificationDocument): string {
    // Takes the first country that isn't empty, and the one of the country service only if the
    // document has none.
    const country = issuingCountry || documentAppCountry || this.country.countryCode;
    // A missing type or number is inserted as an empty text rather than as the word 'undefined'.
    return address`/api/v2.0/user/document/${country}/${documentType ?? ''}/${documentNumber ?? ''}`;
  }
}

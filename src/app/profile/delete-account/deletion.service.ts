import { Injectable, inject } from '@angular/core';
import { address } from '@core/api/address';
import { IdentityApiService } from '@core/api/identity-api.service';
import { KeldaApiService } from '@core/api/kelda-api.service';
import { isRefusal, rejectBareRefusal } from '@core/api/verdict';
import type { BackendAction, BackendField, BackendResponse, BackendValue, ListOf } from '@core/records/backend';
import { userUUID } from '@core/storage/stored-keys';

/** Texts that the back end provides for the page that deletes the user, and for its dialog. */
export interface DeletionTemplate {
  title?: BackendValue<string> | null;
  subtitle?: BackendValue<string> | null;
  details?: ListOf<BackendValue<string>>;
  disclaimer?: { title?: string | null; label?: string | null; show?: boolean | null } | null;
  actions?: { delete?: BackendAction | null; finish?: BackendAction | null } | null;
  forms?: { confirmation?: BackendField | null } | null;
}

export interface Deletion {
  result?: boolean | null;
  /** False if the user typed a wrong confirmation word. */
  keywordValid?: boolean | null;
  message?: BackendValue<string> | null;
}

@Injectable({ providedIn: 'root' })
export class DeletionService {
  private readonly api = inject(KeldaApiService);
  private readonly identity = inject(IdentityApiService);

  async template(): Promise<DeletionTemplate | undefined> {
    const { url, endpointLabel } = this.callOf('deletedetails');
    const options = { errorEvent: 'Delete Account Config', endpointLabel };
    const answer = await rejectBareRefusal(this.api.getData<BackendResponse<unknown, DeletionTemplate>>(url, options));
    return answer && (answer.config ?? {});
  }

  /**
   * Sends the confirmation word, which deletes the user if it is right. Returns undefined if the session has ended
   * meanwhile. If the answer doesn't contain the outcome, checks whether the user still exists.
   */
  async delete(confirmationKeyWord: string): Promise<Deletion | undefined> {
    const { url, endpointLabel } = this.callOf('delete');
    const options = { errorEvent: 'Delete Account', endpointLabel };
    try {
      const request = this.api.putData<BackendResponse<Deletion>>(url, { confirmationKeyWord }, options);
      const answer = await rejectBareRefusal(request);
      if (!answer) return undefined;
      const deletion = answer.data ?? {};
      const hasResult = typeof deletion.result === 'boolean';
      return !hasResult && (await this.isGone()) ? { result: true } : deletion;
    } catch (failure) {
      if (await this.isGone()) return { result: true };
      throw failure;
    }
  }

  private async isGone(): Promise<boolean> {
    return this.identity.fectchUserDetailsByUDID().then(() => false, isRefusal);
  }

  private callOf(name: 'deletedetails' | 'delete') {
    const path = address`/api/v2.0/party/uuid/${userUUID.get() ?? ''}/accounts/${name}`;
    return {
      url: this.api.appServer + path,
      endpointLabel: `{hostName}/api/v2.0/party/uuid/{uuid}/accounts/${name}`,
    };
  }
}

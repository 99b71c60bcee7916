import { Injectable, inject } from '@angular/core';
import { CountryService } from '../accounts/country.service';
import { SegmentService } from '../analytics/segment.service';
import { TrackingService } from '../analytics/tracking.service';
import { UserType, userType } from '../storage/stored-keys';
import { SignInWayService } from '../state/sign-in-way.service';
import { TokensService } from './tokens.service';

interface SignInKind {
  method: string;
  provider: string;
  userType: UserType;
}

/**
 * Sign-in methods by the connection type in Auth0's tokens. The first entry whose `contains` is part of the type
 * applies.
 */
const kinds: readonly (SignInKind & { contains: string })[] = [
  { contains: 'username-password', method: 'password', provider: 'norvoId', userType: 'EL' },
  { contains: 'email', method: 'password', provider: 'norvoId', userType: 'EL' },
  { contains: 'google', method: 'social', provider: 'google', userType: 'SL' },
  { contains: 'facebook', method: 'social', provider: 'facebook', userType: 'SL' },
  { contains: 'apple', method: 'social', provider: 'apple', userType: 'SL' },
  { contains: 'sms', method: 'otp', provider: 'norvoId', userType: 'OTP' },
];

/** Records how the user signed in, for analytics and for features that depend on it. */
@Injectable({ providedIn: 'root' })
export class SignInRecordService {
  private readonly country = inject(CountryService);
  private readonly signInWay = inject(SignInWayService);
  private readonly segment = inject(SegmentService);
  private readonly tokens = inject(TokensService);
  private readonly tracking = inject(TrackingService);

  /** Records the sign-in method by the connection type (`ct`) of an Auth0 token. */
  setLoggedInUserAuthInfo(connectionType: string, email: string | undefined): void {
    const kind: SignInKind = kinds.find(({ contains }) => connectionType.includes(contains)) ?? {
      method: connectionType,
      provider: 'norvoId',
      userType: 'SL',
    };
    const method = kind.method === 'password' ? (email ? 'email' : 'phone') : kind.method;
    userType.set(kind.userType);
    this.setAuthenticationProvider(method, kind.provider, 'newSession');
  }

  /** Records the method and the provider of a sign-in. A missing value leaves the recorded one unchanged. */
  setAuthenticationProvider(method?: string, provider?: string, type?: 'newSession'): void {
    const besideAuth0 = method === 'he' && !this.tokens.validateAuth0HEEnabledUnaraCountries();
    const name = besideAuth0 ? provider : provider && this.getAuthenticationProviderForAuth0AndCognito(provider);
    this.signInWay.store({ method, provider: name });
    if (type) this.signInWay.beginSession();
  }

  /** Records and reports the sign-in method that the user has chosen. */
  trackMethodSelected(method: string | undefined, provider: string): void {
    this.setAuthenticationProvider(method, provider);
    this.tracking.segmentTrackWithAccountDetails('Login Method Selected', { journey: 'login' });
  }

  getAuthenticationProviderForAuth0AndCognito(provider: string): string {
    if (!this.tokens.validateAuth0UnaraCountries()) return provider;
    return ['facebook', 'google', 'apple'].includes(provider) ? `${provider}_Auth0` : 'Auth0';
  }

  /** Sends the user's identity to analytics. */
  setSegmentIdentityData(user: string | undefined, userId: string, phone?: string): void {
    const { countryCode } = this.country;
    this.tracking.setIdentifyObject({
      userId,
      traits: {
        norvo_id: userId,
        email: user,
        ...(phone && { primary_phone: phone }),
        country: countryCode,
        currency: this.country.getCurrencyCode(false),
        segment_source_name: `Kelda-${countryCode}-${this.segment.userAgent}`,
        authentication_method: this.signInWay.method(),
      },
    });
  }
}

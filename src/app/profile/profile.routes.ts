/*
 * Maps each profile address to a page that is loaded on its first visit, and puts entry guards in
 * front of the pages that need a certain way in. Two helpers build the shared parts: editPage
 * serves three addresses with one component that differs by its flow, and verifyPage serves two
 * with the same component and guard. The entries spread these parts into their own path and guard.
 */
import { inject } from '@angular/core';
import type { Routes } from '@angular/router';
import { RouteNames } from '@core/names/routes';
import { UserInfoService } from '@core/session/user-info.service';
import { opensFromAppOnly, opensWith } from '@core/ui/page-entry';
import { componentPage } from '@shared/remote-component/remote-components.routes';
import type { ContactKind, ProfileFlow } from './contacts/contact-rules';
import { contactVerificationHandOver } from './contacts/hand-overs';

/**
 * One guard array shared by the pages that may be opened only from the profile, whatever data the
 * user has.
 */
const fromProfile = [opensFromAppOnly(RouteNames.profile)];
/** Guards the pages that add the main phone or e-mail address, which can be set only once. */
const whileMissing = (kind: ContactKind) => [
  opensFromAppOnly(RouteNames.profile, () => !inject(UserInfoService).userInfo()?.digitalIdentity[kind]),
];
/**
 * Without the contact handed over by the previous page there is nothing to verify, so the profile
 * is named as the page to use otherwise.
 */
const withContact = [opensWith(contactVerificationHandOver, { otherwise: RouteNames.profile })];

const {
  addOtherPhoneEmail,
  changeName,
  delete_account,
  editEmail,
  editPhone,
  otherPhoneEmail,
  verifyEmail,
  verifyPhone,
} = RouteNames;

/**
 * The result has no canActivate, so spreading it last keeps the guard that the route sets itself.
 * For example, editPage('phone') adds data { flow: 'phone' } next to whileMissing('phone').
 */
const editPage = (flow: ProfileFlow) => ({
  data: { flow },
  loadComponent: () =>
    import('./contacts/edit-phone-email/edit-phone-email.component').then((m) => m.EditPhoneEmailComponent),
});
/**
 * This part brings its own guard, so the two routes that spread it add only a path. A canActivate
 * written before the spread would be overwritten.
 */
const verifyPage = {
  canActivate: withContact,
  loadComponent: () =>
    import('./contacts/verify-phone-email/verify-phone-email.component').then((m) => m.VerifyPhoneEmailComponent),
};

/** Routes below "/perfil". The guards that all of them need are added in `shell/`. */
export const ProfileRoutes: Routes = [
  {
    path: '',
    pathMatch: 'full',
    // An empty path matches the start of every address, so pathMatch 'full' is needed to keep this
    // route to the bare profile address.
    loadComponent: () => import('./profile-page/profile.component').then((m) => m.ProfileComponent),
  },
  {
    path: changeName,
    canActivate: fromProfile,
    loadComponent: () => import('./change-name/change-name.component').then((m) => m.ChangeNameComponent),
  },
  { path: editPhone, canActivate: whileMissing('phone'), ...editPage('phone') },
  { path: editEmail, canActivate: whileMissing('email'), ...editPage('email') },
  { path: `${otherPhoneEmail}/${addOtherPhoneEmail}`, canActivate: fromProfile, ...editPage('other') },
  { path: verifyPhone, ...verifyPage },
  { path: verifyEmail, ...verifyPage },
  {
    path: otherPhoneEmail,
    canActivate: fromProfile,
    loadComponent: () =>
      import('./contacts/other-phone-email/other-phone-email.component').then((m) => m.OtherPhoneEmailComponent),
  },
  {
    path: delete_account,
    loadComponent: () => import('./delete-account/delete-account.component').then((m) => m.DeleteAccountComponent),
  },
  { path: RouteNames.masterDetail, loadComponent: componentPage },
];

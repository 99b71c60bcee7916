/*
 * Leads the user through inviting a person to an account, or shows the requirement they must meet
 * first. The data received on entry decide between the two and fill the signals that the steps
 * share: account, role and form. `onClickFinal` then creates the organization if needed, sends the
 * invitation and opens the confirmation, in that order. Failures along that path appear in the
 * alert of the page frame.
 */
import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { FormControl, FormGroup, type ValidatorFn, Validators } from '@angular/forms';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular';
import { IonButton } from '@ionic/angular/ion-button';
import { TranslatePipe, TranslateService } from '@ngx-translate/core';
import { PROFILE_JOURNEY } from '@core/analytics/journeys';
import { TrackingService } from '@core/analytics/tracking.service';
import { customEmailValidator, noWhitespaceValidator } from '@core/format/validators';
import { RouteNames } from '@core/names/routes';
import type { CustomerAccountOption, OrganizationRole } from '@core/records/organizations';
import { addGroupHandOver } from '@core/ui/hand-overs';
import { LoadingService } from '@core/ui/loading.service';
import { NavigatorService } from '@core/ui/navigator.service';
import { ShortFormComponent } from '@shared/forms/short-form.component';
import { PageFrameComponent } from '@shared/page-frame/page-frame.component';
import { confirmationHandOver } from '../hand-overs';
import { accountName, maskedDocumentNumber, organizationRoles } from '../organization-accounts';
import { OrganizationChangesService } from '../organization-changes.service';

/**
 * One title for each step. `page` counts from 1, so step 1 takes the title at index 0.
 */
const titles = ['USERS.GROUP_PAGE_TITLE_ONE', 'USERS.GROUP_PAGE_TITLE_TWO', 'USERS.GROUP_PAGE_TITLE_THREE'];

/** Requirements that the user must meet before they can invite anybody, each with the button that leads to its page. */
const requirements = {
  empty: { id: 'onClickDocument', text: 'USERS.DOCUMENT_TEXT_ONE', button: 'USERS.DOCUMENT_BTN_ONE' },
  notVerified: { id: 'onClickProfile', text: 'USERS.DOCUMENT_TEXT_TWO', button: 'USERS.DOCUMENT_BTN_TWO' },
};

/**
 * Builds a new control with each call, so the fields share no state. `nonNullable` makes `reset()`
 * restore the empty string instead of `null`.
 */
const text = (...validators: ValidatorFn[]) =>
  new FormControl('', { nonNullable: true, validators: [Validators.required, noWhitespaceValidator, ...validators] });

/** Invites another user to an account, in three steps: the account, the role, and the person's data. */
@Component({
  selector: 'kelda-add-group',
  imports: [IonButton, PageFrameComponent, ShortFormComponent, TranslatePipe],
  templateUrl: './add-group.component.html',
  styleUrl: './add-group.component.scss',
})
export class AddGroupComponent implements ViewWillEnter, ViewWillLeave {
  private readonly changes = inject(OrganizationChangesService);
  private readonly loading = inject(LoadingService);
  private readonly navigator = inject(NavigatorService);
  private readonly tracking = inject(TrackingService);
  private readonly translate = inject(TranslateService);
  private readonly frame = viewChild.required(PageFrameComponent);

  protected readonly page = signal(1);
  protected readonly title = computed(() => titles[this.page() - 1]);
  /**
   * `undefined` means that no requirement is open and the user can invite somebody.
   */
  private readonly flowType = signal<keyof typeof requirements | undefined>(undefined);
  protected readonly requirement = computed(() => {
    const flowType = this.flowType();
    return flowType && requirements[flowType];
  });
  private readonly customerAccountList = signal<readonly CustomerAccountOption[]>([]);
  /**
   * Keeps the original account next to the texts made from it, so that a selection can pass on the
   * whole record rather than only what is displayed.
   */
  protected readonly accounts = computed(() =>
    this.customerAccountList().map((account) => {
      const { documentType, documentNumber } = account.partyOwner?.identificationPartyOwner ?? {};
      const document = `${documentType ?? ''} ${maskedDocumentNumber(documentNumber)}`;
      return { account, name: accountName(account), document };
    }),
  );
  protected readonly selectedAccount = signal<CustomerAccountOption | undefined>(undefined);

  protected readonly roles = organizationRoles;
  protected readonly role = signal<OrganizationRole | undefined>(undefined);

  /**
   * The ids equal the names of the controls in `detailForm`. Change both together, and also the
   * request, which is built from the form's values.
   */
  protected readonly fields = [
    { id: 'firstName', label: 'USERS.NAME', maxLength: 120 },
    { id: 'lastName', label: 'USERS.LASTNAME', maxLength: 120 },
    { id: 'email', label: 'USERS.EMAIL', type: 'email' },
    { id: 'phone', label: 'USERS.PHONE', type: 'tel' },
  ] as const;
  /**
   * A phone number consists of 6 to 11 digits: "123456" is accepted, but "12345" is too short and
   * "+123456" fails the pattern because of the plus sign.
   */
  protected readonly detailForm = new FormGroup({
    firstName: text(),
    lastName: text(),
    email: text(Validators.minLength(7), customEmailValidator),
    phone: text(Validators.minLength(6), Validators.maxLength(11), Validators.pattern(/^\d+$/)),
  });

  /** Clears the form each time the page is entered, so that no data of the last invited user remain. */
  ionViewWillEnter(): void {
    const received = this.navigator.received(addGroupHandOver);
    // Without new data the page keeps its step, its selection and its input.
    if (!received) return;
    this.page.set(1);
    this.role.set(undefined);
    this.detailForm.reset();
    // The received data have one of two shapes: with `flowType` they name a requirement, otherwise
    // they contain the accounts. The fields of the other shape are reset, so nothing of an earlier
    // visit is mixed in.
    this.flowType.set('flowType' in received ? received.flowType : undefined);
    this.customerAccountList.set('flowType' in received ? [] : received.customerAccountList);
    this.selectedAccount.set('flowType' in received ? undefined : received.selectedAccount);
    // Runs after the signals are set, because it reads both the accounts and the selection. With a
    // single account there is nothing to choose, so no selection is reported.
    if (this.accounts().length > 1) this.trackAccount();
  }

  ionViewWillLeave(): void {
    this.frame().hideAlert();
  }

  /**
   * An arrow function keeps `this` if the function is handed over as a value. With an open
   * requirement it leads back to the dashboard, otherwise to the list of users.
   */
  protected readonly onBackPress = () =>
    this.navigator.backTo(`/${this.requirement() ? RouteNames.dashboard : RouteNames.users}`);

  /** Opens the page for adding an identity document, or the profile, where the user can verify one. */
  protected async openRequirement(): Promise<void> {
    const { profile, viewDocument, addDocumentPage } = RouteNames;
    if (this.flowType() === 'empty') {
      this.tracking.segmentTrack('Add Documents Button Clicked', PROFILE_JOURNEY);
      await this.navigator.forward(`/${profile}/${viewDocument}/${addDocumentPage}`);
    } else {
      this.tracking.segmentTrack('Profile Clicked', this.tracking.getSegmentObjectForProfile());
      await this.navigator.forward(`/${profile}`);
    }
  }

  protected radioContractChange(account: CustomerAccountOption): void {
    // Must come before `trackAccount`, which reads the contract's ID from this signal.
    this.selectedAccount.set(account);
    this.trackAccount();
  }

  protected radioRoleChange(role: OrganizationRole): void {
    this.role.set(role);
    this.tracking.segmentTrack('Role Selected', { role });
  }

  protected readonly onClickFinal = async (): Promise<void> => {
    const role = this.role();
    if (!role) return;
    this.frame().hideAlert();
    try {
      // Stands inside the `try`, so a failure to create the organization shows the same alert as a
      // failed invitation. A result of `undefined` ends the method without a message.
      if (!(await this.hasOrganization())) return;
      // Read only now, because `hasOrganization` may have replaced the selected account with a
      // copy that has an organization.
      const account = this.selectedAccount();
      const person = this.detailForm.getRawValue();
      const request = () => this.changes.addUser(account ?? {}, { ...person, role });
      // Nothing is reported and no page is opened unless the invitation returns a truthy result.
      if (!(await this.loading.during('add-group-1', request))) return;

      const { documentNumber, documentType } = account?.partyOwner?.identificationPartyOwner ?? {};
      const submitted = { journey: 'Plan Renewal', national_id: documentNumber, national_id_type: documentType };
      this.tracking.segmentTrack('Client Details Submitted', submitted);
      // The back button of the confirmation opens the list of users, not this page, because this page receives its data
      // only once.
      const invited = confirmationHandOver.of({ firstName: person.firstName });
      await this.navigator.forward(`/${RouteNames.users}/${RouteNames.confirmation}`, invited);
    } catch {
      this.frame().show('error', this.translate.instant('USERS.ORG_USER_API_ERROR'));
    }
  };

  /**
   * Creates the account's organization, which consists of the users who share the account, before the first user is
   * invited to it. The organization remains even if the invitation then fails.
   */
  private async hasOrganization(): Promise<true | undefined> {
    const account = this.selectedAccount();
    // Only `null` leads to a new organization. If the property is `undefined`, or no account is
    // selected, the method returns `true` without a request.
    if (account?.organization !== null) return true;
    const isMade = await this.loading.during('add-group-2', () => this.changes.createOrganization(account));
    // Records the new organization in the selection. If the invitation then fails and the user
    // presses the button again, the value is no longer `null` and no second organization is
    // requested for this selection.
    if (isMade) this.selectedAccount.set({ ...account, organization: {} });
    return isMade;
  }

  private trackAccount(): void {
    const contract = { contract_id: this.selectedAccount()?.customerAccountId };
    this.tracking.segmentTrack('Contract Selected', contract);
  }
}

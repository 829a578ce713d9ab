/*
 * Leads the user through adding an SSO profile: the start URL, the sign-in in the browser, then
 * the account and role. Each step passes its result up to the component at the end, whose state
 * alone decides which step is shown. The last step gathers everything into one choice, hands it to
 * the finishing function and closes the modal. That function writes the profile, fetches its
 * credentials and then shows it, reporting through notifications because the dialog is gone by
 * then.
 */
import { useEffect, useState } from "react";
import {
  type AwsSsoAccount,
  type AwsSsoSignIn,
  cancelVerificationChannel,
  createSsoAwsProfileChannel,
  findSsoRegionInjectable,
  listAwsSsoRolesChannel,
  obtainAndPersistRoleCredentialsChannel,
  requestTemporaryAwsProfileActivationChannel,
  waitForAccountsChannel,
} from "#clouds/aws/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { make } from "#core/container/injectable.ts";
import {
  requestFromChannelInjectionToken,
  sendMessageToChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import {
  showErrorNotificationInjectionToken,
  showSuccessNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { tellTelemetryInjectionToken } from "#core/telemetry/contracts.ts";
import { useAsyncTracking } from "#core/utilities/page/use-async-tracking.ts";
import type { Result } from "#core/utilities/results/result.ts";
import { PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import { Input } from "#ui/components/inputs/input.tsx";
import { isUrlValidator } from "#ui/components/inputs/validators.ts";
import { useRespondFromModal } from "#ui/components/modal-stack/contracts.ts";
import { TitledModal } from "#ui/components/modals/frame.tsx";
import { Select } from "#ui/components/select/select.tsx";
import { P } from "#ui/elements/elements.ts";
import { addAwsProfileModalKind, type OfScreen } from "./add-modal-kind.ts";
import { showNewAwsProfileInjectable } from "./after-adding.ts";
import { SignInToConfirm } from "./sign-in-modal.tsx";

/**
 * Found in the first step and needed again in the last ones: the region goes into every later
 * request for roles, for the profile and for its credentials.
 */
type Portal = { readonly startUrl: string; readonly region: string };

/**
 * What a confirmed sign-in gives. The token is kept only in the state of the steps, and is passed
 * on to list roles and to obtain credentials.
 */
type SignedIn = {
  readonly accessToken: string;
  readonly accounts: readonly AwsSsoAccount[];
};

/**
 * The account and role may be undefined here, as the finishing function checks them itself instead
 * of relying on the button being disabled.
 */
type Choice = Portal & {
  readonly accessToken: string;
  readonly chosenAccount: AwsSsoAccount | undefined;
  readonly chosenRole: { readonly roleName: string } | undefined;
  readonly uiOrigin: string;
};

const StartUrlStep = ({
  onNext,
}: {
  readonly onNext: (portal: Portal, ssoSessionConfig: AwsSsoSignIn) => void;
}) => {
  const respond = useRespondFromModal(addAwsProfileModalKind);
  const request = useInject(requestFromChannelInjectionToken);
  const findRegion = useInject(findSsoRegionInjectable);
  const showError = useInject(showErrorNotificationInjectionToken);
  const [startUrl, setStartUrl] = useState("");
  // The empty text is ruled out separately, so the first step can't go on before anything is
  // typed, whatever the validator makes of "".
  const validUrl = startUrl !== "" && isUrlValidator.validate(startUrl);

  // Two requests in order: the region must be known first, because the sign-in is begun in it. The
  // button and the Enter key both look at isBusy, so neither starts a second run meanwhile.
  const [isBusy, next] = useAsyncTracking(async () => {
    const region = await findRegion(startUrl);

    if (!region) {
      showError(
        "Failed to discover AWS region from the provided Start URL. Please check the URL and try again.",
        { id: "add-aws-profile" },
      );

      // The step stays with the typed URL, so that the user can correct it and try again.
      return;
    }

    const begun = await request(requestTemporaryAwsProfileActivationChannel, {
      startUrl,
      ssoRegion: region,
    });

    if (begun.isOk) {
      // Moves on to the next step; this component is unmounted by it.
      onNext({ startUrl, region }, begun.value);
    } else {
      showError(begun.error, { id: "add-aws-profile" });
    }
  });

  return (
    <TitledModal
      title="AWS SSO Start URL"
      onClose={respond}
      action={
        <PrimaryButton $enabled={validUrl && !isBusy} $onClick={next}>
          {isBusy ? "Looking for it…" : "Next"}
        </PrimaryButton>
      }
    >
      <Input
        theme="round-black"
        autoFocus
        trim
        placeholder="Enter your AWS SSO Start URL"
        validators={isUrlValidator}
        value={startUrl}
        onChange={(text) => setStartUrl(text.trim())}
        onSubmit={() => void (validUrl && !isBusy && next())}
      />
    </TitledModal>
  );
};

const WaitForSsoStep = ({
  signIn,
  onNext,
}: {
  readonly signIn: AwsSsoSignIn;
  readonly onNext: (signedIn: SignedIn) => void;
}) => {
  const respond = useRespondFromModal(addAwsProfileModalKind);
  const request = useInject(requestFromChannelInjectionToken);
  const sendMessage = useInject(sendMessageToChannelInjectionToken);
  const showError = useInject(showErrorNotificationInjectionToken);

  // Waits from the moment the step appears, once per mount. The sign-in was already begun by the
  // first step, so the request needs no arguments.
  useEffect(() => {
    void request(waitForAccountsChannel).then((signedIn) => {
      // Success replaces this step with the next one. An error with text is shown and closes the
      // modal, while an empty one comes from cancelling and needs neither.
      if (signedIn.isOk) {
        onNext(signedIn.value);
      } else if (signedIn.error) {
        showError(signedIn.error, { id: "add-aws-profile" });
        respond();
      }
    });

    // Also sent when the step gives way to the next one, not only when the user closes the dialog.
    return () => sendMessage(cancelVerificationChannel);
  }, []);

  return (
    <TitledModal title="Sign in with AWS SSO" onClose={respond}>
      <SignInToConfirm {...signIn} />
    </TitledModal>
  );
};

/** Adds the profile to the user's files, and gets its credentials. */
export const finishSsoProfileInjectable = make("finish-aws-sso-profile", (di) => {
  const request = di.inject(requestFromChannelInjectionToken);
  const showError = di.inject(showErrorNotificationInjectionToken);
  const showSuccess = di.inject(showSuccessNotificationInjectionToken);
  const tell = di.inject(tellTelemetryInjectionToken);

  return async (choice: Choice): Promise<void> => {
    const { startUrl, region, accessToken, chosenAccount, chosenRole, uiOrigin } = choice;

    // Checked before anything is written, so an incomplete choice leaves no half-made profile
    // behind.
    if (!chosenAccount || !chosenRole) {
      showError("Please select an account and a role before finalizing the AWS profile.", {
        id: "add-aws-profile",
      });

      return;
    }

    const { accountId } = chosenAccount;
    const { roleName } = chosenRole;
    // The name joins role and account, which keeps the same role in two accounts apart: "Admin" in
    // 111122223333 gives "Admin-111122223333".
    const profileName = `${roleName}-${accountId}`;
    // Tells how writing the profile ended. The outcome of obtaining credentials is shown to the
    // user but not told here.
    const tellOfEnd = (action: string, params: object = {}) =>
      tell({
        name: "aws-profile-add",
        action,
        userInteraction: false,
        params: { ...params, flow: "sso", uiOrigin },
      });

    const created = await request(createSsoAwsProfileChannel, {
      profileName,
      ssoRegion: region,
      startUrl,
      ssoAccountId: accountId,
      ssoRoleName: roleName,
    });

    if (created.isOk) {
      showSuccess(`AWS profile added successfully! ${profileName}`, { id: "add-aws-profile" });
      tellOfEnd("success");
    } else {
      showError(`Failed to add AWS profile: ${created.error}`, { id: "add-aws-profile" });
      tellOfEnd("error", { reason: created.error });
    }

    // Uses the token of the sign-in just made, so the user needn't confirm a second one for the
    // new profile.
    const obtained = await request(obtainAndPersistRoleCredentialsChannel, {
      profileName,
      roleName,
      ssoRegion: region,
      accessToken,
      accountId,
    });

    if (!obtained.isOk) {
      showError(`Failed to obtain role credentials for new profile: ${obtained.error}`, {
        id: "add-aws-profile",
      });
    }

    // Comes last, after both requests have been answered, so the profile isn't shown while its
    // files are still being written.
    await di.inject(showNewAwsProfileInjectable)(profileName);
  };
});

const AccountStep = ({
  portal,
  signedIn: { accessToken, accounts },
  uiOrigin,
}: OfScreen & { readonly portal: Portal; readonly signedIn: SignedIn }) => {
  const respond = useRespondFromModal(addAwsProfileModalKind);
  const finish = useInject(finishSsoProfileInjectable);
  // A sole account is chosen from the start, which also makes the effect below load its roles at
  // once.
  const [chosenAccount, setChosenAccount] = useState(
    accounts.length === 1 ? accounts[0] : undefined,
  );
  const [roleName, setRoleName] = useState<string>();
  // Undefined means that no answer has come yet; the placeholder tells loading from having no
  // account by it.
  const [listed, setListed] = useState<Result<readonly string[], string>>();
  const request = useInject(requestFromChannelInjectionToken);
  const accountId = chosenAccount?.accountId;
  const roleNames = listed?.isOk ? listed.value : [];
  // Derived instead of stored: the user's pick wins, else a sole role is taken. With ["Admin"] the
  // button is enabled without a click; with two roles chosen stays undefined until one is picked.
  const chosen = roleName ?? (roleNames.length === 1 ? roleNames[0] : undefined);

  // Runs again for each account. Answers may arrive out of order, so the clean-up marks the
  // earlier run as outdated: after a switch from A to B, a late list for A is dropped instead of
  // being shown under B.
  useEffect(() => {
    let isCurrent = true;
    // Clears the former account's roles at once, so that none of them can be chosen for the new
    // one.
    setListed(undefined);

    if (accountId) {
      const { region: ssoRegion } = portal;
      void request(listAwsSsoRolesChannel, { accessToken, ssoRegion, accountId }).then(
        (roles) => isCurrent && setListed(roles),
      );
    }

    return () => {
      isCurrent = false;
    };
  }, [accountId]);

  return (
    <TitledModal
      title="Account and role"
      onClose={respond}
      action={
        <PrimaryButton
          $enabled={chosen !== undefined}
          $onClick={() => {
            // Not awaited: the function comes from the container and not from this component, so
            // it runs on after the modal has closed.
            void finish({
              ...portal,
              accessToken,
              chosenAccount,
              chosenRole: chosen === undefined ? undefined : { roleName: chosen },
              uiOrigin,
            });
            respond();
          }}
        >
          Next
        </PrimaryButton>
      }
      $flex={{ direction: "vertical", gap: "m" }}
    >
      <Select
        autoFocus
        aria-label="Account"
        placeholder="Account"
        options={accounts.map((account) => ({
          value: account,
          label: `${account.accountName} (${account.accountId})`,
        }))}
        value={chosenAccount}
        onChange={(option) => {
          setChosenAccount(option?.value);
          // Drops the role picked for the former account, which the new one may not have.
          setRoleName(undefined);
        }}
      />
      <Select
        aria-label="Role"
        placeholder={accountId && !listed ? "Loading roles…" : "Role"}
        options={roleNames}
        value={chosen}
        onChange={(option) => setRoleName(option?.value)}
      />
      {listed && !listed.isOk && (
        <P role="alert" $color="critical" $font={{ lineHeight: "normal" }}>
          The roles could not be listed: {listed.error}
        </P>
      )}
    </TitledModal>
  );
};

/**
 * Holds the state of all steps, so that what an earlier step found outlives its unmounting. The
 * order is fixed by what is known: no sign-in begun, then no accounts, then both.
 */
export const SsoSteps = ({ uiOrigin }: OfScreen) => {
  const [begun, setBegun] = useState<{ readonly portal: Portal; readonly signIn: AwsSsoSignIn }>();
  const [signedIn, setSignedIn] = useState<SignedIn>();

  if (!begun) {
    return <StartUrlStep onNext={(portal, signIn) => setBegun({ portal, signIn })} />;
  }

  return signedIn ? (
    <AccountStep portal={begun.portal} signedIn={signedIn} uiOrigin={uiOrigin} />
  ) : (
    <WaitForSsoStep signIn={begun.signIn} onNext={setSignedIn} />
  );
};

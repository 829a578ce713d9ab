import {
  type AwsProfilePhase,
  awsCredentialsUpdatedChannel,
  awsProfilePhases,
  credentialsExpiredChannel,
  reloadAwsCredentialsStatusChannel,
} from "#clouds/aws/contracts.ts";
import { make } from "#core/container/injectable.ts";
import { applicationWindowOnly } from "#core/container/window-only.ts";
import {
  getMessageChannelListenerInjectable,
  requestFromChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import {
  dismissNotificationInjectionToken,
  showInfoNotificationInjectionToken,
} from "#core/notifications/contracts.ts";
import { Button } from "#ui/elements/elements.ts";
import { openCodeModalInjectable } from "./code-modal.tsx";
import { openRegionsModalInjectable } from "./regions-modal.tsx";
import { openSessionTokenModalInjectable } from "./session-token-modal.tsx";
import { signInToAwsProfileInjectable } from "./sign-in-modal.tsx";

/** Helps the user with what keeps a profile from listing its clusters, and has it try again. */
export const mendAwsProfileInjectable = make("mend-aws-profile", (di) => {
  const request = di.inject(requestFromChannelInjectionToken);

  const ways: Readonly<Record<string, (profileName: string) => Promise<unknown>>> = {
    [awsProfilePhases.signInNeeded]: di.inject(signInToAwsProfileInjectable),
    [awsProfilePhases.codeNeeded]: di.inject(openCodeModalInjectable),
    [awsProfilePhases.keysNeeded]: di.inject(openSessionTokenModalInjectable),
    [awsProfilePhases.regionsNeeded]: di.inject(openRegionsModalInjectable),
    [awsProfilePhases.failed]: async () => true,
  };

  return async (profileName: string, phase: string): Promise<void> => {
    if (await ways[phase]?.(profileName)) {
      await request(reloadAwsCredentialsStatusChannel, profileName);
    }
  };
});

const toNotificationId = (profileName: string) => `aws-credentials-of-${profileName}`;

const actions: Partial<Record<AwsProfilePhase, string>> = {
  [awsProfilePhases.signInNeeded]: "Sign in",
  [awsProfilePhases.codeNeeded]: "Enter code",
  [awsProfilePhases.keysNeeded]: "Update keys",
};

export const tellOfExpiredCredentials = getMessageChannelListenerInjectable({
  id: "tell-of-expired-aws-credentials",
  channel: credentialsExpiredChannel,
  tags: [applicationWindowOnly],
  getHandler: (di) => {
    const showInfo = di.inject(showInfoNotificationInjectionToken);
    const mend = di.inject(mendAwsProfileInjectable);

    return ({ profileName, phase }) => {
      const dismiss = showInfo(
        <>
          {phase === awsProfilePhases.codeNeeded
            ? `AWS profile ${profileName} needs the code of its MFA device. `
            : `The credentials of AWS profile ${profileName} have expired. `}
          <Button
            $color="link"
            $onClick={() => {
              dismiss();

              return mend(profileName, phase);
            }}
          >
            {actions[phase] ?? "Try again"}
          </Button>
        </>,
        { id: toNotificationId(profileName), timeout: 0 },
      );
    };
  },
});

export const forgetExpiredCredentials = getMessageChannelListenerInjectable({
  id: "forget-expired-aws-credentials",
  channel: awsCredentialsUpdatedChannel,
  tags: [applicationWindowOnly],
  getHandler: (di) => {
    const dismiss = di.inject(dismissNotificationInjectionToken);

    return (profileName) => void dismiss(toNotificationId(profileName));
  },
});

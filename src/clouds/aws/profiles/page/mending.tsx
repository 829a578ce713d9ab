import {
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
import { Button, Div } from "#ui/elements/elements.ts";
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

export const tellOfExpiredCredentials = getMessageChannelListenerInjectable({
  id: "tell-of-expired-aws-credentials",
  channel: credentialsExpiredChannel,
  tags: [applicationWindowOnly],
  getHandler: (di) => {
    const showInfo = di.inject(showInfoNotificationInjectionToken);
    const mend = di.inject(mendAwsProfileInjectable);

    return ({ profileName, needsCode }) => {
      const id = toNotificationId(profileName);

      const dismiss = showInfo(
        <Div $flex={{ direction: "vertical", gap: "xs" }}>
          The credentials of AWS profile {profileName} have expired.
          <Button
            $color="link"
            $onClick={() => {
              dismiss();

              return mend(
                profileName,
                needsCode ? awsProfilePhases.codeNeeded : awsProfilePhases.signInNeeded,
              );
            }}
          >
            {needsCode ? "Enter code" : "Sign in"}
          </Button>
        </Div>,
        { id, timeout: 0 },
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

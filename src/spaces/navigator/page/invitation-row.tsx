import { updateInvitationInjectionToken } from "#account/platform/contracts.ts";
import { navigatorRightIconRegistrationInjectionToken } from "#catalog/navigator/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { sendMessageToChannelInjectionToken } from "#core/messaging/contracts.ts";
import { showCheckedErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { useAsyncTracking } from "#core/utilities/page/use-async-tracking.ts";
import { type Entity, entityApiVersion } from "#kube/entities/contracts.ts";
import { ostrelSpaceInvitationKind, refreshSpacesChannel } from "#spaces/catalog/contracts.ts";
import { Button, Div } from "#ui/elements/elements.ts";

export const answerInvitationInjectable = make("answer-space-invitation", (di) => {
  const showError = di.inject(showCheckedErrorNotificationInjectionToken);

  return async (id: string, state: "accepted" | "declined"): Promise<void> => {
    try {
      await di.inject(updateInvitationInjectionToken)({ id, state });
    } catch (error) {
      showError?.(error, "Answering the invitation failed");
    }

    di.inject(sendMessageToChannelInjectionToken)(refreshSpacesChannel);
  };
});

const Answers = ({ entity }: { readonly entity: Entity }) => {
  const [isAnswering, answer] = useAsyncTracking(useInject(answerInvitationInjectable));

  return (
    <Div $flex={{ gap: "xs" }}>
      {(["accepted", "declined"] as const).map((state) => (
        <Button
          key={state}
          $color="link"
          $font={{ size: "xs", noWrap: true }}
          $enabled={!isAnswering}
          $onClick={() => answer(entity.metadata.id, state)}
        >
          {state === "accepted" ? "Accept" : "Decline"}
        </Button>
      ))}
    </Div>
  );
};

export const invitationAnswersInjectable = getInjectable({
  id: "space-invitation-answers",
  injectionToken: navigatorRightIconRegistrationInjectionToken,
  instantiate: () => ({
    apiVersion: entityApiVersion,
    kind: ostrelSpaceInvitationKind,
    Icon: Answers,
  }),
});

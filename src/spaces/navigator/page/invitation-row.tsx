/*
 * Puts Accept and Decline buttons on the row of an invitation to a space. A click moves the focus
 * to the row, sends the answer to the platform, and then asks for the spaces to be refreshed.
 * After an accepted invitation the new space is revealed in the navigator. Both buttons share one
 * tracked call, so neither can be clicked while an answer is under way.
 */
import { useRef } from "react";
import { updateInvitationInjectionToken } from "#account/platform/contracts.ts";
import {
  navigatorRightIconRegistrationInjectionToken,
  revealNewEntityInjectionToken,
} from "#catalog/navigator/contracts.ts";
import { forUserAlone } from "#core/ai-tool-driving/contracts.ts";
import { useInject } from "#core/container/components/use-inject.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { sendMessageToChannelInjectionToken } from "#core/messaging/contracts.ts";
import { showCheckedErrorNotificationInjectionToken } from "#core/notifications/contracts.ts";
import { useAsyncTracking } from "#core/utilities/page/use-async-tracking.ts";
import { type Entity, entityApiVersion } from "#kube/entities/contracts.ts";
import {
  type OstrelSpaceInvitationSpec,
  ostrelSpaceInvitationKind,
  ostrelSpaceKind,
  refreshSpacesChannel,
} from "#spaces/catalog/contracts.ts";
import { Button, Div } from "#ui/elements/elements.ts";

/**
 * A failed update is shown to the user and not thrown, so callers see the promise resolve either
 * way, unless a later step fails.
 */
export const answerInvitationInjectable = make("answer-space-invitation", (di) => {
  const showError = di.inject(showCheckedErrorNotificationInjectionToken);

  return async (
    { metadata: { id }, spec }: Entity,
    state: "accepted" | "declined",
  ): Promise<void> => {
    // An invitation without a spec gives an undefined spaceId; it can still be answered, but there
    // is then no space to reveal.
    const { spaceId } = (spec ?? {}) as OstrelSpaceInvitationSpec;
    let isAnswered = false;

    try {
      await di.inject(updateInvitationInjectionToken)({ id, state });
      isAnswered = true;
    } catch (error) {
      showError?.(error, "Answering the invitation failed");
    }

    // Sent after a failure as well, since the invitation may have changed elsewhere and the row
    // should show what the platform now has. It has to come before the reveal, which looks for a
    // space that the catalog may not hold yet.
    di.inject(sendMessageToChannelInjectionToken)(refreshSpacesChannel);

    if (isAnswered && state === "accepted" && spaceId) {
      await di.inject(revealNewEntityInjectionToken)(ostrelSpaceKind, spaceId);
    }
  };
});

const Answers = ({ entity }: { readonly entity: Entity }) => {
  const [isAnswering, answer] = useAsyncTracking(useInject(answerInvitationInjectable));
  // Serves only to find the enclosing tree item from the buttons when one of them is clicked.
  const buttons = useRef<HTMLDivElement>(null);

  return (
    <Div ref={buttons} {...forUserAlone} $flex={{ gap: "xs" }}>
      {(["accepted", "declined"] as const).map((state) => (
        <Button
          key={state}
          $color="link"
          $font={{ size: "xs", noWrap: true }}
          $enabled={!isAnswering}
          $onClick={() => {
            // The row passes the focus on when it goes. A disabled button would lose it.
            buttons.current?.closest<HTMLElement>('[role="treeitem"]')?.focus();

            return answer(entity, state);
          }}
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

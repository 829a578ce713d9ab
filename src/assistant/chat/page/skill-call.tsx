/*
 * Renders one skill invocation of a chat message as a bordered row: a status icon, the content
 * contributed for that skill and, while a confirmation is pending, the buttons that answer it. The
 * row joins what it shows from two keys. The part's id finds the call in the conversation and the
 * pending confirmation, and the skill's name finds the contributed content and disclaimer. It
 * keeps no state of its own, so approving or denying goes straight to the confirmation object, and
 * the observer redraws the row when observables that it has read change.
 */
import { observer } from "mobx-react";
import { aiSkillDisclaimerInjectionToken } from "#core/ai-chat/contracts.ts";
import type { SkillInvocationPart } from "#core/ai-engine/messages/contracts.ts";
import { forUserAlone } from "#core/ai-tool-driving/contracts.ts";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { PlainButton, PrimaryButton } from "#ui/components/buttons/action-buttons.tsx";
import {
  CheckIcon,
  ClearIcon,
  ErrorOutlineIcon,
  HelpOutlineIcon,
  InfoIcon,
} from "#ui/components/icons/named-icons.tsx";
import { Spinner } from "#ui/components/indicators/spinner.tsx";
import { Div } from "#ui/elements/elements.ts";
import { ContributionErrorBoundary } from "#ui/elements/error-boundaries/contribution-error-boundary.tsx";
import {
  DefaultSkillMessageContent,
  skillMessageContentComponentInjectionToken,
  useAiChatConversationId,
} from "../contracts.ts";
import { conversationInjectable, type SkillCall } from "./conversation.ts";
import { pendingConfirmationsInjectable } from "./send-message.ts";

/**
 * The row falls back to this when a skill contributes no content, or when the conversation holds
 * no call for the part. It therefore uses nothing but the part itself, and leaves the invocation
 * parameters alone.
 */
export const DefaultSkillMessageContentComponent = getInjectableComponent({
  id: "default-skill-message-content",
  injectionToken: DefaultSkillMessageContent,
  Component: ({ part }) => <Div $font={{ size: "xs" }}>{part.skillName}</Div>,
});

/**
 * Both props may be undefined, as the row passes them from a call that may not exist.
 */
const StatusIcon = ({ status, errorMessage }: Pick<SkillCall, "status" | "errorMessage">) => {
  switch (status) {
    case "confirmation-required":
      return <HelpOutlineIcon $size="m" $color="warning" $tooltip="Waits for your approval" />;
    case "pending":
      return <Spinner $size="m" $tooltip="Running" />;
    case "denied":
      return <ClearIcon $size="m" $color="textMuted" $tooltip="Denied, and so not run" />;
    // An empty message falls back to "Failed" too, since `||` rather than `??` picks the tooltip.
    // Otherwise the icon would have an empty one.
    case "failure":
      return <ErrorOutlineIcon $size="m" $color="critical" $tooltip={errorMessage || "Failed"} />;
    // Takes success as well as a missing status. A part without a call in the conversation thus
    // shows as done, in line with the "success" that the row writes into its test attribute.
    default:
      return <CheckIcon $size="m" $color="success" $tooltip="Done" />;
  }
};

/** Marks the calls that wait for the user. */
export const callToApproveClass = "AiCallToApprove";

/** An action that the assistant takes, or asks to take. */
export const SkillCallRow = observer(({ part }: { readonly part: SkillInvocationPart }) => {
  const conversationId = useAiChatConversationId();
  const injectMany = useInject(computedInjectManyInjectionToken);
  const call = useInject(conversationInjectable, conversationId).getCall(part.id);
  // Looked up apart from the call's status: the icon follows the status, while the buttons, the
  // class and the disclaimer follow this entry. They go once it is gone, whatever the status says
  // then.
  const confirmation = useInject(pendingConfirmationsInjectable).get(part.id);
  // The first contribution for the skill's name is used and further ones are ignored. Without one,
  // the destructuring gives undefined and the row falls back.
  const [OwnContent] = injectMany(
    skillMessageContentComponentInjectionToken.for(part.skillName),
  ).get();
  const [Disclaimer] = injectMany(aiSkillDisclaimerInjectionToken.for(part.skillName)).get();
  // A skill's own content also needs the call, because its invocation parameters come from there.
  // Without this check it would be rendered with undefined parameters.
  const Content = call && OwnContent ? OwnContent : DefaultSkillMessageContent;

  return (
    <Div
      data-ai-skill-call-test={call?.status ?? "success"}
      className={confirmation && callToApproveClass}
      {...(confirmation && forUserAlone)}
      $flex={{ gap: "xs" }}
      $padding={{ vertical: "xs", horizontal: "s" }}
      $border={{ radius: "m", color: "borderPrimary" }}
    >
      <Div $flexChild="fixed" $height="l" $flex={{ verticalAlign: "center" }}>
        <StatusIcon status={call?.status} errorMessage={call?.errorMessage} />
      </Div>
      <Div $flexChild="shrinkable" $flex={{ direction: "vertical", gap: "xs" }}>
        <ContributionErrorBoundary
          surface="ai-skill-message"
          id={part.skillName}
          Contribution={Content}
          contributionProps={{
            part,
            conversationId,
            invocationParameters: call?.invocation.parameters,
          }}
        />
        {confirmation && (
          <Div $flex={{ verticalAlign: "center", gap: "xs" }}>
            <PrimaryButton $onClick={confirmation.confirm}>Approve</PrimaryButton>
            <PlainButton $onClick={confirmation.cancel}>Deny</PlainButton>
            {Disclaimer && (
              <>
                <InfoIcon $size="m" $color="textMuted" $margin={{ left: "xs" }} />
                <Div $font={{ size: "xs" }} $color="textMuted">
                  <ContributionErrorBoundary
                    surface="ai-skill-disclaimer"
                    id={part.skillName}
                    Contribution={Disclaimer}
                  />
                </Div>
              </>
            )}
          </Div>
        )}
      </Div>
    </Div>
  );
});

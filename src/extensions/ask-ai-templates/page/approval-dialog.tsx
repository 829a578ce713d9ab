/*
 * Draws the question whether an extension may use the user's AI tool with a certain template, and
 * exports the modal and its opener. The request decides the wording and which blocks and buttons
 * appear; each button responds with one `ApprovalAnswer`. The dialog stores nothing itself: what
 * an answer means for later uses is up to the code that opened it.
 */
import type { AskAiUse } from "#core/ask-ai/contracts.ts";
import { Button } from "#ui/components/buttons/button.tsx";
import { getMaterialIcon } from "#ui/components/icons/named-icons.tsx";
import {
  getModalInjectableBunch,
  getModalKind,
  getModalOpenerInjectable,
  type ModalProps,
  useRespondFromModal,
} from "#ui/components/modal-stack/contracts.ts";
import {
  ModalContainer,
  ModalContent,
  ModalFooter,
  ModalHeader,
} from "#ui/components/modals/frame.tsx";
import { Code } from "#ui/components/texts/code.tsx";
import { Div, P, Span } from "#ui/elements/elements.ts";

export const ProcessesIcon = getMaterialIcon("pending_actions");

/**
 * Everything the dialog shows comes from here. The texts are inserted as they are, without
 * shortening.
 */
export type ApprovalRequest = {
  readonly extensionName: string;
  readonly toolName: string;
  /**
   * Ends a sentence in the dialog, which adds the full stop: "Explain this pod" is shown as "… in
   * the background: Explain this pod."
   */
  readonly title: string;
  readonly template: string;
  /**
   * Shown as indented JSON when present. Left out, its block does not appear.
   */
  readonly schema?: object | undefined;
  /** With the values of this use, where there is one. */
  readonly prompt?: string | undefined;
  /**
   * With "answer" the dialog speaks of background work and points to the status bar; otherwise it
   * speaks of a new terminal and of revoking in Preferences.
   */
  readonly use: AskAiUse;
};

/**
 * "approve" covers the template with any values, "approve-once" just the prompt on display.
 * "cancel" leaves the matter undecided, unlike "deny".
 */
export type ApprovalAnswer = "cancel" | "deny" | "approve-once" | "approve";

/**
 * Ties the modal, its opener and `useRespondFromModal` together, so that all three agree on the
 * types of request and answer.
 */
const approvalModalKind = getModalKind<[request: ApprovalRequest], ApprovalAnswer>()(
  "ask-ai-template-approval",
);

/**
 * Keeps the line breaks of a prompt, breaks overlong words and scrolls beyond a height of 200, so
 * a long text does not stretch the dialog.
 */
const Text = ({ children }: { readonly children: string }) => (
  <Code
    $width="full"
    $style={{ maxHeight: 200, overflow: "auto", whiteSpace: "pre-wrap", overflowWrap: "anywhere" }}
  >
    {children}
  </Code>
);

/**
 * Without a prompt, the template stands in the main block and "Approve only once" is missing, as
 * there is no single use to approve. With a prompt that differs from the template, both are shown,
 * because "Approve" reaches further than the prompt on display. If filling in changed nothing, the
 * second block would repeat the first and is left out.
 */
const ApprovalDialog = ({ input: [request] }: ModalProps<[request: ApprovalRequest]>) => {
  const { extensionName, toolName, title, template, schema, prompt, use } = request;
  const respond = useRespondFromModal(approvalModalKind);
  const isAnswer = use === "answer";

  return (
    <ModalContainer role="dialog" $style={{ width: "calc(var(--unit) * 60)" }}>
      <ModalHeader onClose={() => respond("cancel")}>
        {isAnswer
          ? `Let ${extensionName} get answers in the background from ${toolName}?`
          : `Let ${extensionName} start ${toolName} in a new terminal?`}
      </ModalHeader>
      <ModalContent
        $flex={{ direction: "vertical", gap: "m" }}
        $font={{ size: "s", lineHeight: "normal" }}
      >
        <P>
          {isAnswer
            ? `${extensionName} wants ${toolName} to answer this in the background: ${title}.`
            : `${extensionName} wants to start ${toolName} in a new terminal with this prompt: ${title}.`}
        </P>
        <P $color="warning">
          {toolName} runs with your account, settings and permissions. It can do what you let it do
          in Ask AI, and its use counts toward your plan.
        </P>
        <Div $flex={{ direction: "vertical", gap: "xs" }}>
          <Span $color="textHighlight">This prompt is about to run</Span>
          <Text>{prompt ?? template}</Text>
        </Div>
        {prompt !== undefined && prompt !== template && (
          <Div $flex={{ direction: "vertical", gap: "xs" }}>
            <Span $color="textHighlight">&quot;Approve&quot; lets it run with any values</Span>
            <Text>{template}</Text>
          </Div>
        )}
        {schema && (
          <Div $flex={{ direction: "vertical", gap: "xs" }}>
            <Span $color="textHighlight">Answering in this shape</Span>
            <Text>{JSON.stringify(schema, null, 2)}</Text>
          </Div>
        )}
        <P $color="textMuted">
          {isAnswer ? (
            <>
              See &quot;
              <ProcessesIcon $size="s" $tooltip="Ask AI background processes, in the status bar" />{" "}
              Processes&quot; in bottom right status-bar for background activity
            </>
          ) : (
            "You can revoke this in Preferences, under Extensions, Permissions."
          )}
        </P>
      </ModalContent>
      <ModalFooter>
        <Button plain label="Cancel" $onClick={() => respond("cancel")} />
        <Button plain label="Deny" $onClick={() => respond("deny")} />
        {prompt !== undefined && (
          <Button plain label="Approve only once" $onClick={() => respond("approve-once")} />
        )}
        <Button primary label="Approve" $onClick={() => respond("approve")} />
      </ModalFooter>
    </ModalContainer>
  );
};

export const approvalModal = getModalInjectableBunch({
  kind: approvalModalKind,
  Component: ApprovalDialog,
  // Closing the modal without a button counts as "cancel" and not as "deny", so it is not taken
  // for a refusal.
  onClose: () => "cancel" as const,
  isForUserAlone: true,
});

export const openApprovalModalInjectable = getModalOpenerInjectable(approvalModalKind);

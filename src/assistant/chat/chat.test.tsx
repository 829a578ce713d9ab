/*
 * Tests the chat in a browser, with a function of each test in the place of the model. The helper
 * openChat builds a feature with handlers for one kind, replaces the profiles and the agent call,
 * starts an application fake and returns the screen with a way to send text. The answer function
 * then calls the agent's callbacks, so a test decides when the model writes, waits for approval,
 * fails or is cut off. What the user would see is checked on the screen.
 */
import { computed } from "mobx";
import { expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import {
  aiChatModeInjectionToken,
  onAiChatErrorInjectionToken,
  onAiChatSendMessageInjectionToken,
} from "#core/ai-chat/contracts.ts";
import {
  type AgentCall,
  type AgentCallbacks,
  aiProfilesInjectionToken,
  callAgentForInjectionToken,
  getAiProviderKind,
  getAiSkillKind,
  type SkillInvocationEvent,
} from "#core/ai-engine/contracts.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { getInjectable, provide } from "#core/container/injectable.ts";
import { openLinkInBrowserInjectionToken } from "#core/desktop-operations/contracts.ts";
import { rejectPromiseBy } from "#core/utilities/events/abort.ts";
import { expectDefined } from "#core/utilities/values/defined.ts";
import { getApplicationFakeForComponent } from "#testing/application-fakes.ts";
import { confirmDialogStateInjectable } from "#ui/components/modals/confirm-dialog-state.ts";
import { dockTabTakesFocusContext } from "#workspace/dock/contracts.ts";
import { AiChat } from "./contracts.ts";
import { aiChatFeature } from "./page/feature.ts";

/**
 * The total has four digits, so the first test can also see that thousands are separated: it looks
 * for "1,234 tokens".
 */
const usage = { inputTokens: 1000, outputTokens: 234, totalTokens: 1234 };

const profile = {
  id: "profile",
  name: "Some model",
  aiModelId: "model",
  aiProviderInstanceId: "instance",
  aiProviderKind: getAiProviderKind()("some-provider"),
};

/** A chat in which `answer` is the model. */
const openChat = async (
  answer: (callbacks: AgentCallbacks, input: Parameters<AgentCall>[0]) => Promise<unknown>,
  { profiles = [profile], takesFocus = true } = {},
) => {
  // Made outside the feature and returned from here, so that a test can check which errors the
  // chat passes on.
  const onError = vi.fn();

  const feature = getFeature({
    id: "some-chat",
    register: (di) =>
      di.register(
        provide(openLinkInBrowserInjectionToken, () => async () => {}),
        getInjectable({
          id: "mode",
          injectionToken: aiChatModeInjectionToken,
          instantiate: () => ({ id: "ask-mode", label: "Ask", description: "", orderNumber: 1 }),
        }),
        getInjectable({
          id: "failing-handler",
          injectionToken: onAiChatSendMessageInjectionToken.for("some-kind"),
          // Fails for each message that is sent. The tests still expect their answers, so a
          // handler that rejects must not keep a message from the model.
          instantiate: () => ({ run: () => Promise.reject(new Error("some fault")) }),
        }),
        getInjectable({
          id: "on-error",
          injectionToken: onAiChatErrorInjectionToken.for("some-kind"),
          instantiate: () => ({ run: onError }),
        }),
      ),
    dependencies: [aiChatFeature],
  });

  const application = getApplicationFakeForComponent({
    feature,
    // Stands in for the dock that tells a tab whether to take the focus. The last test alone sets
    // it to something other than the default.
    render: () => (
      <dockTabTakesFocusContext.Provider value={takesFocus}>
        <AiChat conversationId="some-cluster" kind="some-kind" />
      </dockTabTakesFocusContext.Provider>
    ),
  });
  // Both replacements are made before the start, so that whatever is instantiated while the
  // application starts already gets them.
  application.di.override(aiProfilesInjectionToken, () => computed(() => profiles));
  application.di.override(callAgentForInjectionToken, () => (callbacks) => async (input) => {
    // A text that the answer returns becomes the reason for the cut-off. With another result, such
    // as undefined, the property is left out altogether. An answer that throws goes on to the chat
    // as a failed call.
    const cutOffReason = await answer(callbacks, input);

    return { message: "", usage, ...(typeof cutOffReason === "string" && { cutOffReason }) };
  });
  await application.startApplication();
  const screen = expectDefined(application.getRendered());

  return {
    ...application,
    onError,
    screen,
    // Resolves once Enter was pressed, not once the answer is there, so tests have to wait for
    // what they expect on the screen.
    send: async (text: string) => {
      await screen.getByPlaceholder("Ask anything").fill(text);
      await userEvent.keyboard("{Enter}");
    },
  };
};

/**
 * Each call makes new objects, so an invocation and its later success or failure share the id but
 * are not the same object. The confirmation is passed in because it differs between the two:
 * required while waiting, no longer required at the end.
 */
const getCall = (id: string, confirmation: SkillInvocationEvent["confirmation"]) => ({
  skill: {
    kind: getAiSkillKind()("act"),
    description: "Acts.",
    parameters: {},
    invoke: async () => "done",
  },
  invocation: { id, parameters: { command: id } },
  confirmation,
});

it("shows what an assistant writes and does, also after a restart", async () => {
  const { screen, send, restartApplication, getRendered } = await openChat(
    async ({ onFragment, onSkillInvocation, onSkillSuccess, onSkillFailure }) => {
      onFragment("I look, ");
      onFragment("and **act**.");

      // The answer stands still until a button is clicked. Either button settles the promise, so a
      // click that reached the wrong callback shows up in the expectation below.
      const isApproved = await new Promise((resolve) => {
        onSkillInvocation(
          getCall("approved", {
            isRequired: true,
            confirm: () => resolve(true),
            cancel: () => resolve(false),
          }),
        );
      });
      expect(isApproved).toBe(true);
      onSkillSuccess(getCall("approved", { isRequired: false }));

      // Settles on cancelling alone. If the Deny button led to the other callback, the answer
      // would hang here and "Done." would not appear.
      await new Promise<void>((resolve) => {
        onSkillInvocation(
          getCall("denied", { isRequired: true, confirm: () => {}, cancel: resolve }),
        );
      });
      // A denied call is reported through the callback for failures, yet the status expected below
      // is "denied".
      onSkillFailure(getCall("denied", { isRequired: false }));
      onFragment("Done.");
    },
  );

  await send("Why?");
  await screen.getByText("act", { exact: true }).first().findElement();
  // The order of the clicks matters: the second call is made only after the first has been
  // approved.
  await screen.getByRole("button", { name: "Approve" }).click();
  await screen.getByRole("button", { name: "Deny" }).click();
  await screen.getByText("Done.").findElement();

  // Queries the document at each call, so the same function serves before and after the restart.
  const getStatuses = () =>
    Array.from(
      document.querySelectorAll<HTMLElement>("[data-ai-skill-call-test]"),
      ({ dataset }) => dataset.aiSkillCallTest,
    );
  expect(getStatuses()).toEqual(["success", "denied"]);

  await restartApplication();
  // The screen is asked for again, as the one from before the restart need not show what is
  // rendered now. The statuses must come back as well, not just the texts.
  await getRendered()?.getByText("Why?").findElement();
  await getRendered()?.getByText("1,234 tokens").findElement();
  expect(getStatuses()).toEqual(["success", "denied"]);
});

it("stops an answer that waits for the user, and keeps what there is of it", async () => {
  const { di, screen, send } = await openChat(
    async ({ onFragment, onSkillInvocation }, { abortSignal }) => {
      onFragment("I begin");
      // Neither callback does anything, so the answer cannot go on by itself. It ends when Stop
      // aborts the signal and the promise below rejects.
      onSkillInvocation(
        getCall("waiting", { isRequired: true, confirm: () => {}, cancel: () => {} }),
      );
      await rejectPromiseBy(abortSignal);
    },
  );

  await send("Why?");
  await screen.getByRole("button", { name: "Approve" }).findElement();
  await screen.getByRole("button", { name: "Stop" }).click();

  await screen.getByText("This response was cancelled and may be incomplete.").findElement();
  await screen.getByText("I begin").findElement();
  // The call can no longer be approved once the answer has stopped, so its button has to be gone,
  // while Send is back for the next message.
  expect(screen.getByRole("button", { name: "Approve" }).query()).toBeNull();
  expect(screen.getByRole("button", { name: "Send" }).query()).not.toBeNull();

  await screen.getByRole("button", { name: "New conversation" }).click();
  // Still there after the click, because a new conversation has to be confirmed first. The next
  // line confirms through the state of the dialog instead of its button.
  await screen.getByText("I begin").findElement();
  await di.inject(confirmDialogStateInjectable).get()?.ok?.();
  // Polled, since the old conversation may leave the screen a little after the confirmation.
  await expect.poll(() => screen.getByText("I begin").query()).toBeNull();
});

it("says below an answer that it was cut off", async () => {
  const { screen, send } = await openChat(async ({ onFragment }) => {
    // The code block is left open, as happens when an answer ends midway. What there is of it must
    // still be shown as its content, without the backticks.
    onFragment("```\nI beg");

    return "This response was cut off.";
  });

  await send("Why?");
  await screen.getByText("This response was cut off.", { exact: true }).findElement();
  await screen.getByText("I beg", { exact: true }).findElement();
});

it("says what went wrong in the place of the answer, and goes on with the next", async () => {
  // Makes the first answer fail and the second succeed within the same conversation.
  let isFirst = true;
  const { screen, send, onError } = await openChat(async ({ onFragment }, { messages }) => {
    onFragment(`Answer to ${messages.length} messages`);

    if (isFirst) {
      isFirst = false;

      // Has the name that the AI SDK gives to errors of API calls, and the status 503, for which
      // the chat is expected to say that the service is temporarily unavailable.
      throw Object.assign(new Error("no"), { name: "AI_APICallError", statusCode: 503 });
    }
  });

  await send("Why?");
  await screen.getByText(/is temporarily unavailable/).findElement();
  // The fragment was written before the error was thrown, but the message about the error takes
  // its place.
  expect(screen.getByText(/Answer to/).query()).toBeNull();
  expect(onError).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ error: expect.objectContaining({ statusCode: 503 }) }),
  );

  await send("And now?");
  // Counts what the model was given: three messages, so the second question arrives together with
  // what went before it and not alone.
  await screen.getByText("Answer to 3 messages").findElement();
});

it("still shows what was done when the answer then fails", async () => {
  const { screen, send } = await openChat(async ({ onSkillInvocation, onSkillSuccess }) => {
    // Needs no approval, so the call is over before the error is thrown and no click is waited
    // for.
    onSkillInvocation(getCall("done", { isRequired: false }));
    onSkillSuccess(getCall("done", { isRequired: false }));

    throw new Error("some fault");
  });

  await send("Why?");
  await screen.getByText("some fault").findElement();
  // Text gives way to an error, as the test above shows, but a call that was carried out must stay
  // visible beside it.
  expect(document.querySelector("[data-ai-skill-call-test=success]")).not.toBeNull();
});

it("sends nothing while nobody can answer, and leads to where that is set", async () => {
  const answer = vi.fn(async () => {});
  // Without profiles there is no model to ask, so the message must not get as far as the agent.
  const { screen, send } = await openChat(answer, { profiles: [] });

  await send("Why?");

  expect(answer).not.toHaveBeenCalled();
  await screen.getByRole("button", { name: "Open AI settings" }).findElement();
});

it("loads no picture from where a model wants it", async () => {
  const { screen, send } = await openChat(async ({ onFragment }) =>
    onFragment("![chart](https://elsewhere.example/?read=secret)"),
  );

  await send("Why?");
  // The picture becomes a link with its address as the text, so nothing is fetched unless the user
  // clicks. An img element would request the address at once, and with it pass on whatever the
  // model wrote into the query.
  await screen.getByRole("link", { name: "https://elsewhere.example/?read=secret" }).findElement();
  expect(document.querySelector("img")).toBeNull();
});

it.each([true, false])("takes the keyboard when its dock has it: %j", async (takesFocus) => {
  const { screen } = await openChat(async () => {}, { takesFocus });
  const input = screen.getByPlaceholder("Ask anything").element();

  // One comparison covers both runs: with true the input must be the focused element, and with
  // false it must not be.
  expect(document.activeElement === input).toBe(takesFocus);
});

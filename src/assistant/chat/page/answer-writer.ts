import { runInAction } from "mobx";
import {
  type ChatMessage,
  getAssistantMessage,
  isTextPart,
  type MessagePart,
} from "#core/ai-engine/messages/contracts.ts";

/** Models write faster than a screen shows it. */
const frame = 16;

/** Writes an answer into the list of those in progress, text at most once for each frame. */
export const createAnswerWriter = (answers: ChatMessage[], userMessageId: string) => {
  let answer = getAssistantMessage(userMessageId);
  let text = "";
  let timer: ReturnType<typeof setTimeout> | undefined;
  let fragmentCount = 0;

  const setParts = (messageParts: readonly MessagePart[]) =>
    runInAction(() => {
      const index = answers.indexOf(answer);

      if (index < 0) {
        throw new Error("Assistant message should always be present");
      }

      answer = { ...answer, messageParts };
      answers[index] = answer;
    });

  const flush = () => {
    clearTimeout(timer);
    timer = undefined;

    if (!text) {
      return;
    }

    const last = answer.messageParts.at(-1);
    const written = text;
    text = "";

    if (last && isTextPart(last)) {
      setParts([...answer.messageParts.slice(0, -1), { ...last, text: last.text + written }]);
    } else {
      const id = `fragment(${fragmentCount})-for(${answer.id})`;
      fragmentCount += 1;
      setParts([...answer.messageParts, { id, kind: "text", text: written }]);
    }
  };

  runInAction(() => answers.push(answer));

  return {
    writeText: (fragment: string) => {
      text += fragment;
      timer ??= setTimeout(flush, frame);
    },
    writePart: (part: MessagePart) => {
      flush();
      setParts([...answer.messageParts, part]);
    },
    read: (): ChatMessage => {
      flush();

      return answer;
    },
    /** Takes the answer from the list, in an action that puts something in its place. */
    end: (): ChatMessage => {
      flush();
      answers.splice(answers.indexOf(answer), 1);

      return answer;
    },
  };
};

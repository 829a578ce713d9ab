/*
 * Gives tests a feature with windows, messages and requests of its own. A test's script comes in
 * as the body of a "run" request and works through the `notes` object: it opens and renames note
 * windows, sends news and puts questions to a window. News that this window hears is pushed to one
 * array, which the listener and `notes` share.
 */
import { afterApplicationIsLoadedInjectionToken } from "#core/application/contracts.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { getInjectable, make } from "#core/container/injectable.ts";
import { pageServicesInjectionToken } from "#core/desktop-access/page/contracts.ts";
import {
  getMessageChannel,
  getMessageChannelListenerInjectable,
  getRequestChannel,
  sendMessageToChannelInjectionToken,
} from "#core/messaging/contracts.ts";
import {
  getSubWindowKind,
  type SubWindowContentProps,
} from "#shell/sub-windows/kinds/contracts.ts";
import { getSubWindowKindInjectableBunch } from "#shell/sub-windows/kinds/declaring/contracts.ts";
import {
  getWindowRequestListenerInjectableBunch,
  requestFromWindowInjectionToken,
} from "#shell/window-messaging/contracts.ts";

// A feature that only tests have: it shows notes in windows of their own.

type Note = { readonly text: string };

const newsChannel = getMessageChannel<string>("news");
const answerChannel = getRequestChannel<string, string>("answer");

const noteWindow = getSubWindowKindInjectableBunch({
  kind: getSubWindowKind<Note>()("note"),
  Component: ({ params }: SubWindowContentProps<Note>) => params.text,
  configuration: {
    title: ({ text }) => `Note: ${text}`,
    defaultWidth: 500,
    defaultHeight: 300,
    minWidth: 200,
    minHeight: 100,
  },
});

const heardInjectable = make("heard", (): string[] => []);

const newsListenerInjectable = getMessageChannelListenerInjectable({
  id: "notes",
  channel: newsChannel,
  // Pushes into the array that `notes.heard` gives out, so it must be filled in place and never
  // replaced.
  getHandler: (di) => {
    const heard = di.inject(heardInjectable);

    return (news) => heard.push(news);
  },
});

const answerListenerInjectableBunch = getWindowRequestListenerInjectableBunch({
  id: "answer",
  channel: answerChannel,
  handler: {
    // "hello" is answered with "hi". Any other question gets a promise that never settles, so a
    // test can have a request that stays open.
    instantiate: () => () => (question) =>
      question === "hello" ? "hi" : new Promise<string>(() => {}),
  },
});

/** Lets a test act through this window: `runInPage(window, "return notes.open('a', 'text')")`. */
const actForTestInjectable = getInjectable({
  id: "act-for-test",
  injectionToken: afterApplicationIsLoadedInjectionToken,
  instantiate: (di) => {
    const notes = {
      heard: di.inject(heardInjectable),
      open: (id: string, text: string) =>
        di.inject(noteWindow.openSubWindow)({ id, params: { text } }),
      rename: di.inject(noteWindow.renameSubWindow),
      send: (news: string) => di.inject(sendMessageToChannelInjectionToken)(newsChannel, news),
      // The id is the one given to `open`: after `open("a", "text")`, `ask("a", "hello")` is meant
      // for that window and gives "hi".
      ask: (id: string, question: string) =>
        di.inject(requestFromWindowInjectionToken)(
          { kind: "notes:note", id },
          answerChannel,
          question,
        ),
    };

    return {
      run: () => {
        // The body becomes the inside of an async function, so a test may use `await` and `return`
        // in it, and what it returns is the answer to the request.
        di.inject(pageServicesInjectionToken).onRequest("run", (body) =>
          new Function("notes", `return (async () => { ${body} })()`)(notes),
        );
      },
    };
  },
});

export const notesFeature = getFeature({
  id: "notes",
  register: (di) =>
    di.register(
      noteWindow,
      heardInjectable,
      newsListenerInjectable,
      answerListenerInjectableBunch,
      actForTestInjectable,
    ),
});

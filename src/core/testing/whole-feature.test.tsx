/*
 * Runs a main and a window side together and follows one note through both. Submitting the form
 * sends the text over the request channel, whose handler in main appends it to an observable
 * array. The computed channel observes that array, and the window's component, an observer, draws
 * its list from what the channel brings. The window keeps no notes itself, so an item in the list
 * shows that the round trip worked.
 */
import { computed, observable, runInAction } from "mobx";
import { observer } from "mobx-react";
import { expect, it } from "vitest";
import { getInjectableComponent } from "#core/container/components/injectable-component.tsx";
import { useInject } from "#core/container/components/use-inject.ts";
import { getFeature } from "#core/container/features/feature.ts";
import { getInjectable } from "#core/container/injectable.ts";
import {
  followComputedChannelInjectionToken,
  getComputedChannelObserverInjectable,
} from "#shell/computed-channels/contracts.ts";
import { computedChannelFeature } from "#shell/computed-channels/feature.ts";
import {
  getComputedChannel,
  getRequestChannel,
  getRequestChannelListenerInjectable,
  requestFromChannelInjectionToken,
} from "#shell/messaging/contracts.ts";
import { getApplicationStubForTesting } from "./application-stub.ts";
import { renderInWindow } from "./window/render-in-window.tsx";

// How a feature is tried out as a whole. This one keeps notes in main and shows them in windows.

const notesChannel = getComputedChannel<readonly string[]>("notes");
const addNoteChannel = getRequestChannel<string>("add-note");

const notesInjectable = getInjectable({
  id: "notes",
  instantiate: () => observable.array<string>([], { deep: false }),
});

const notesFeatureForMain = getFeature({
  id: "notes-for-main",
  register: (di) =>
    di.register(
      notesInjectable,
      getComputedChannelObserverInjectable(notesChannel, (scope) => {
        const notes = scope.inject(notesInjectable);

        // The copy reads the whole array, so each push makes the computed run again and give a new
        // array. Returning `notes` itself would give the same reference each time, and a push
        // would go unnoticed.
        return computed(() => notes.slice());
      }),
      getRequestChannelListenerInjectable({
        channel: addNoteChannel,
        getHandler: (scope) => {
          const notes = scope.inject(notesInjectable);

          // `void` drops the new length that `push` returns, so the handler gives undefined.
          return (note) => runInAction(() => void notes.push(note));
        },
      }),
    ),
  dependencies: [computedChannelFeature],
});

/**
 * Made once outside the component, so each render passes the same array.
 */
const noNotes: readonly string[] = [];

const Notes = getInjectableComponent({
  id: "notes-component",
  Component: observer(() => {
    const notes = useInject(followComputedChannelInjectionToken)({
      channel: notesChannel,
      pendingValue: noNotes,
    })();
    const requestFromChannel = useInject(requestFromChannelInjectionToken);

    return (
      <form action={(form) => requestFromChannel(addNoteChannel, String(form.get("note")))}>
        <input name="note" aria-label="Note" />
        <button type="submit">Add</button>
        <ul>
          {notes.get().map((note) => (
            <li key={note}>{note}</li>
          ))}
        </ul>
      </form>
    );
  }),
});

const notesFeature = getFeature({
  id: "notes",
  register: (di) => di.register(Notes),
  dependencies: [computedChannelFeature],
});

it("shows in a window the notes that main keeps", async () => {
  const { mainDi, rendererDi, startApplication } = getApplicationStubForTesting({
    mainFeatures: [notesFeatureForMain],
    rendererFeatures: [notesFeature],
  });
  await startApplication();
  const screen = await renderInWindow(rendererDi, <Notes />);

  await screen.getByLabelText("Note").fill("Water the plants");
  await screen.getByRole("button", { name: "Add" }).click();

  // Retries until the item appears, as the note arrives asynchronously. The check of main below
  // can then read the array at once.
  await expect.element(screen.getByRole("listitem")).toHaveTextContent("Water the plants");
  expect(mainDi.inject(notesInjectable)).toEqual(["Water the plants"]);
});

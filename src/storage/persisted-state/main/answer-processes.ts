/*
 * Connects the channels on which processes ask main for something to the methods of the global
 * state. Every handler is taken from the awaited state, so there is none before the stored values
 * are read. What a request does, and what is then told to all processes, is decided in the global
 * state.
 */
import { beforeApplicationIsLoadingInjectionToken } from "#core/application/contracts.ts";
import { getInjectable } from "#core/container/injectable.ts";
import { getRequestChannelListenerInjectable } from "#core/messaging/contracts.ts";
import {
  changeStateChannel,
  removeStateChannel,
  removeStateWithPrefixChannel,
  replaceLostStateChannel,
  stateSnapshotChannel,
  untilPersistedChannel,
} from "../channels.ts";
import { globalStateInjectable } from "./global-state.ts";

/** So that the values are there when the first window asks. */
export const readGlobalStateInjectable = getInjectable({
  id: "read-global-state",
  injectionToken: beforeApplicationIsLoadingInjectionToken,
  // Returns the promise, so that whoever runs this can wait until the files are read.
  instantiate: (di) => ({ run: () => di.inject(globalStateInjectable) }),
});

// What all processes ask of main

export const stateSnapshotListenerInjectable = getRequestChannelListenerInjectable({
  channel: stateSnapshotChannel,
  getHandler: async (di) => (await di.inject(globalStateInjectable)).getSnapshot,
});

/**
 * A change is refused with an error where its key has neither a value nor a default, so a snapshot
 * must be asked for first.
 */
export const changeStateListenerInjectable = getRequestChannelListenerInjectable({
  channel: changeStateChannel,
  getHandler: async (di) => (await di.inject(globalStateInjectable)).change,
});

export const removeStateListenerInjectable = getRequestChannelListenerInjectable({
  channel: removeStateChannel,
  getHandler: async (di) => (await di.inject(globalStateInjectable)).remove,
});

export const removeStateWithPrefixListenerInjectable = getRequestChannelListenerInjectable({
  channel: removeStateWithPrefixChannel,
  getHandler: async (di) => (await di.inject(globalStateInjectable)).removeWithPrefix,
});

export const replaceLostStateListenerInjectable = getRequestChannelListenerInjectable({
  channel: replaceLostStateChannel,
  // Answers once the damaged file is set aside. A second request for the same key does nothing,
  // because the first takes it out of the lost ones.
  getHandler: async (di) => (await di.inject(globalStateInjectable)).replaceLost,
});

export const untilPersistedListenerInjectable = getRequestChannelListenerInjectable({
  channel: untilPersistedChannel,
  getHandler: async (di) => (await di.inject(globalStateInjectable)).untilWritten,
});

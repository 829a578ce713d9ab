import { observable } from "mobx";
import { make } from "#core/container/injectable.ts";
import type { TabHostKind, TabToLookUp } from "../contracts.ts";

export const getTabKey = (host: TabHostKind, { tabHostId, kind, tabId }: TabToLookUp): string =>
  JSON.stringify([host, tabHostId, kind, tabId]);

/** The keys of tabs whose kind is still preparing them. They count as open, so that nothing opens twice. */
export const tabsBeingOpenedInjectable = make("tabs-being-opened", () => observable.set<string>());

/*
 * Sums up a batch of MobX events on the console. Events are split into data changes, reactions and
 * the rest; all are counted by type, but only data changes are told in detail. Those are grouped
 * by the state they touched, and the states that changed most come with their first few changes.
 * It keeps nothing between calls, so the caller decides which events belong to an interval.
 */
import { countBy, groupBy, partition } from "es-toolkit";
import type { spy } from "mobx";
import { describeValue } from "./describe-value.ts";

/** Something that MobX did. */
export type StateEvent = Parameters<Parameters<typeof spy>[0]>[0];

/**
 * MobX gives `name` for a property or key and `index` for a place in an array. A box has neither.
 */
type DataChange = Extract<StateEvent, { readonly debugObjectName: string }> & {
  readonly name?: PropertyKey;
  readonly index?: number;
};

const isDataChange = (event: StateEvent): event is DataChange =>
  ["update", "add", "delete", "splice"].includes(event.type);

const isReaction = ({ type }: StateEvent) => type === "reaction" || type === "scheduled-reaction";

const statesInDetail = 10;
const changesInDetail = 3;
const line = "=".repeat(80);

/** Writes to the console what changed most within an interval, and to what. */
export const reportStateChanges = (events: readonly StateEvent[], milliseconds: number): void => {
  if (events.length === 0) {
    return;
  }

  const [changes, others] = partition(events, isDataChange);
  const [reactions, rest] = partition(others, isReaction);

  console.log(`\n${line}\n⚠️  ${events.length} STATE CHANGES in last ${milliseconds}ms\n${line}\n`);
  console.log("📊 EVENT TYPES:");
  console.table(
    Object.entries(countBy(events, ({ type }) => type)).map(([type, count]) => ({ type, count })),
  );

  if (changes.length > 0) {
    reportDataChanges(changes);
  }

  if (reactions.length > 0) {
    console.log(`⚡ ${reactions.length} Reactions Triggered\n`);
  }

  if (rest.length > 0) {
    console.log(`🔍 ${rest.length} Other Events\n`);
  }

  console.log(`\n${line}\n`);
};

const reportDataChanges = (changes: readonly DataChange[]) => {
  const states = Object.entries(groupBy(changes, nameOfState));

  console.log(`\n📊 ${changes.length} Data Changes affecting ${states.length} unique states:\n`);
  console.log("🎯 AFFECTED STATES:");
  // The table lists all states in the order of grouping, with the type of their first change only.
  // The sorting below works on a copy.
  console.table(
    states.map(([State, ofState]) => ({ State, Changes: ofState.length, Type: ofState[0]?.type })),
  );
  console.log(`\n📝 DETAILED CHANGES (top ${statesInDetail} most changed states):`);

  for (const [state, ofState] of states
    .toSorted(([, a], [, b]) => b.length - a.length)
    .slice(0, statesInDetail)) {
    console.log(`\n  ${state} (${ofState.length} changes):`);
    ofState.slice(0, changesInDetail).forEach(reportDataChange);

    // With 5 changes and 3 in detail, this says that 2 more were left out.
    if (ofState.length > changesInDetail) {
      console.log(`    ... and ${ofState.length - changesInDetail} more`);
    }
  }

  console.log("");
};

/**
 * A property `phase` of an object called `pod` counts as `pod.phase`, apart from its other
 * properties. Boxes and arrays go by their own name.
 */
const nameOfState = ({ debugObjectName, name }: DataChange) =>
  name === undefined ? debugObjectName : `${debugObjectName}.${String(name)}`;

const reportDataChange = (change: DataChange, position: number) => {
  const place = change.index === undefined ? "" : ` at ${change.index}`;
  console.log(`    ${position + 1}. ${change.type}${place}`);

  for (const [label, field] of [
    ["Old", "oldValue"],
    ["New", "newValue"],
    ["Added", "added"],
    ["Removed", "removed"],
  ] as const) {
    const value = (change as Readonly<Partial<Record<typeof field, unknown>>>)[field];

    // `in` tells a missing field from one that holds undefined, so a change to undefined is still
    // shown. Empty lists are skipped: a splice that only adds has nothing under "Removed".
    if (field in change && !(Array.isArray(value) && value.length === 0)) {
      console.log(`       ${label}: ${describeValue(value)}`);
    }
  }
};

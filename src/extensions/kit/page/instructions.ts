/*
 * Turns the instruction texts of the host packages into injectables. A text without a marker is
 * registered as it stands, while one with a marker gets an injectable that puts in the list at
 * each call. The words in the marker are the key into the lists, where each entry pairs the tokens
 * that it consumes with the function that reads them.
 */
import { navigatorItemKindInjectionToken } from "#catalog/navigator-items/contracts.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import type { Di2 } from "#core/container/di.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import type { AnyToken } from "#core/container/injection-token.ts";
import { dropDownMenuKindInjectionToken } from "#ui/components/drop-down-menu/contracts.ts";
import { tableKindInjectionToken } from "#ui/components/table/contracts.ts";
import {
  asExtensionDevelopmentInstruction,
  extensionDevelopmentInstructionInjectionToken,
  getExtensionDevelopmentInstructionInjectableId,
} from "../contracts.ts";
import teaching from "./host-packages/teaching.js";

// An instruction is a text beside its host package. Where it has a line such as `<!-- table kinds -->`, the kinds
// stand that this very application has.

const toList = (lines: readonly string[]) => lines.map((line) => `- ${line}`).join("\n");

/**
 * What an entry names as consumptions has to match what its function injects, since the injectable
 * declares just these.
 */
const lists = {
  "drop-down menu kinds": {
    consumptions: [dropDownMenuKindInjectionToken],
    list: (di: Di2<typeof dropDownMenuKindInjectionToken>) => () =>
      di
        .injectMany(dropDownMenuKindInjectionToken)()
        .map(({ kind, description }) => `\`${kind}\` — ${description}`),
  },
  "navigator item kinds": {
    consumptions: [navigatorItemKindInjectionToken],
    // Sorting comes last and so goes by the finished line, whether that begins with an export name
    // or with a kind.
    list: (di: Di2<typeof navigatorItemKindInjectionToken>) => () =>
      di
        .injectMany(navigatorItemKindInjectionToken)()
        // An extension can't name the kinds of another.
        .filter(({ scopeIds }) => scopeIds.length === 0)
        .map(
          ({ kind, description, exportedAs }) =>
            `${exportedAs ? `\`${exportedAs.exportName}\` of \`${exportedAs.packageName}\`` : `\`${kind}\``} — ${description}`,
        )
        .sort(),
  },
  "table kinds": {
    consumptions: [tableKindInjectionToken],
    list: (di: Di2<typeof tableKindInjectionToken>) => () =>
      di
        .injectMany(tableKindInjectionToken)()
        .map(({ kind }) => `\`${kind}\``)
        .sort(),
  },
} as const;

/**
 * Has no global flag, so only the first marker of a text is found and replaced.
 */
const marker = /<!-- ([\w -]+) -->/;

export const extensionDevelopmentInstructions = getInjectableBunch(
  teaching.instructions.map(({ id, ...instruction }) => {
    const name = instruction.body.match(marker)?.[1];

    if (name === undefined) {
      return asExtensionDevelopmentInstruction({ id, ...instruction });
    }

    // The words have to be a key of the lists. Others give undefined, and taking it apart throws
    // while this module loads.
    const { consumptions, list } = lists[name as keyof typeof lists] as {
      readonly consumptions: readonly AnyToken[];
      readonly list: (di: Di2) => () => readonly string[];
    };

    return getInjectable2({
      id: getExtensionDevelopmentInstructionInjectableId(id),
      injectionToken: extensionDevelopmentInstructionInjectionToken,
      consumptions,
      instantiate: (di) => {
        const getLines = list(di as never);

        // The replacement is a function because a dollar sign in a plain replacement string can
        // have a special meaning, and descriptions may hold one.
        return () => ({
          ...instruction,
          body: instruction.body.replace(marker, () => toList(getLines())),
        });
      },
    });
  }),
);

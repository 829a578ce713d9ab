/*
 * Works out which AI tool is in use and derives from that one reactive kind the names, the icon,
 * the shell commands and whether the tool is ready for use. Control goes from the stored choice,
 * or from detection while there is none, to the effective kind. Two factories await that kind and
 * look up what belongs to it, so a new choice reaches their values without a new injection. The
 * functions at the end go over the known kinds instead, whichever one is in use.
 */
import { computed, runInAction, when } from "mobx";
import type { Di } from "#core/container/di.ts";
import { resolveForShell } from "#core/container/for-shells.ts";
import { provide } from "#core/container/injectable.ts";
import { computedInjectManyInjectionToken } from "#core/container/reactive/computed-inject-many.ts";
import { detectShellType, shellFamilyOf } from "#core/utilities/shells/shells.ts";
import { userShellInjectionToken } from "#settings/login-shell/contracts.ts";
import { getMaterialIcon } from "#ui/components/icons/named-icons.tsx";
import {
  agentsInstructionsFilename,
  aiToolDetectionInjectionToken,
  aiToolDisplayNameInjectionToken,
  aiToolIconForKindInjectionToken,
  aiToolIconInjectionToken,
  aiToolInstructionsFilenameInjectionToken,
  aiToolInstructionsIndirectionFilenamesInjectionToken,
  aiToolIsConfiguredInjectionToken,
  aiToolNameInjectionToken,
  aiToolSkillsDirectoriesInjectionToken,
  aiToolSkillsDirectoryInjectionToken,
  currentShellFamilyReactiveInjectionToken,
  customAiToolKind,
  effectiveAiToolDisplayNameInjectionToken,
  effectiveAiToolIconInjectionToken,
  effectiveAiToolKindInjectionToken,
  effectiveAiToolNameInjectionToken,
  getAiCommandForTerminalInjectionToken,
  getHeadlessAiCommandInjectionToken,
  getLaunchAiCommandInjectionToken,
  noAiToolKind,
  openToolInExternalTerminalForToolInjectionToken,
  selectAiToolKindInjectable,
  selectedAiToolCommandInjectionToken,
  selectedAiToolHeadlessCommandInjectionToken,
  selectedAiToolKindInjectionToken,
  selectedAiToolLaunchCommandInjectionToken,
  selectedAiToolOpenInExternalTerminalCommandInjectionToken,
} from "#workspace/ai-tools/contracts.ts";
import { aiToolKindsInjectable } from "./detection.ts";
import { aiToolChoiceInjectable, customAiToolCommandInjectable } from "./settings.ts";

export const currentShellFamilyInjectable = provide(
  currentShellFamilyReactiveInjectionToken,
  async (di) => {
    const shell = di.inject(userShellInjectionToken);

    return computed(() => shellFamilyOf(detectShellType(shell.get())));
  },
);

export const selectedAiToolKindInjectable = provide(selectedAiToolKindInjectionToken, (di) =>
  di.inject(aiToolChoiceInjectable).promise(),
);

export const selectAiToolInjectable = provide(selectAiToolKindInjectable, (di) => async (kind) => {
  // The stored choice has to be loaded before it can be set. The write then reaches the effective
  // kind, which reads the same setting.
  const choice = await di.inject(aiToolChoiceInjectable).promise();
  runInAction(() => choice.set(kind));
});

/** The tool that is used: the first that the user has, until he chooses. */
export const effectiveAiToolKindInjectable = provide(
  effectiveAiToolKindInjectionToken,
  async (di) => {
    const choice = await di.inject(aiToolChoiceInjectable).promise();
    const kinds = di.inject(aiToolKindsInjectable);
    const findDetection = (kind: string) => di.inject(aiToolDetectionInjectionToken, kind).get();
    // The custom tool is left out, so it is used where the user picks it and not by default.
    const detectable = computed(() => kinds.get().filter((kind) => kind !== customAiToolKind));

    if (choice.get() === undefined) {
      // Waiting until no kind is "unknown" keeps an installed tool late in the list from being
      // taken while an earlier one is still being looked for. With no detectable kinds `every` is
      // true at once.
      await when(() => detectable.get().every((kind) => findDetection(kind) !== "unknown"));
    }

    // With kinds `a`, `b` and no choice, where just `b` is installed, this gives `b`; were both
    // installed, their order would decide for `a`. A chosen kind is kept even when it is not
    // installed, as long as it is among the kinds.
    return computed(() => {
      const chosen = choice.get();

      if (chosen === undefined) {
        return detectable.get().find((kind) => findDetection(kind) === "installed") ?? noAiToolKind;
      }

      // Its extension may be gone.
      return kinds.get().includes(chosen) ? chosen : noAiToolKind;
    });
  },
);

/**
 * Runs `find` inside the computed, so it is repeated when the effective kind changes. The finders
 * that take element `[0]` give undefined where nothing is registered for the kind.
 */
const getOfEffectiveTool =
  <Value>(find: (di: Di, kind: string) => Value) =>
  async (di: Di) => {
    const kind = await di.inject(effectiveAiToolKindInjectionToken);

    return computed(() => find(di, kind.get()));
  };

export const effectiveAiToolDisplayNameInjectable = provide(
  effectiveAiToolDisplayNameInjectionToken,
  getOfEffectiveTool((di, kind) => di.injectMany(aiToolDisplayNameInjectionToken.for(kind))[0]),
);

export const effectiveAiToolNameInjectable = provide(
  effectiveAiToolNameInjectionToken,
  getOfEffectiveTool((di, kind) => di.injectMany(aiToolNameInjectionToken.for(kind))[0]),
);

const iconOfNoTool = getMaterialIcon("smart_toy");

export const aiToolIconForKindInjectable = provide(
  aiToolIconForKindInjectionToken,
  (di) => (kind) => di.injectMany(aiToolIconInjectionToken.for(kind))[0] ?? iconOfNoTool,
);

export const effectiveAiToolIconInjectable = provide(
  effectiveAiToolIconInjectionToken,
  getOfEffectiveTool((di, kind) => di.inject(aiToolIconForKindInjectionToken)(kind)),
);

const getCommandOfEffectiveTool =
  (token: typeof getAiCommandForTerminalInjectionToken) => async (di: Di) => {
    const kind = await di.inject(effectiveAiToolKindInjectionToken);
    const family = await di.inject(currentShellFamilyReactiveInjectionToken);

    return computed(() => {
      // Reads the registrations reactively, so a command that is added or taken away later changes
      // the result.
      const cells = di.inject(computedInjectManyInjectionToken)(token.for(kind.get())).get();

      // No command for the kind means undefined; `resolveForShell` gets at least one candidate.
      return cells.length > 0 ? resolveForShell(cells, family.get()) : undefined;
    });
  };

export const selectedAiToolCommandInjectable = provide(
  selectedAiToolCommandInjectionToken,
  getCommandOfEffectiveTool(getAiCommandForTerminalInjectionToken),
);

export const selectedAiToolLaunchCommandInjectable = provide(
  selectedAiToolLaunchCommandInjectionToken,
  getCommandOfEffectiveTool(getLaunchAiCommandInjectionToken),
);

export const selectedAiToolHeadlessCommandInjectable = provide(
  selectedAiToolHeadlessCommandInjectionToken,
  getCommandOfEffectiveTool(getHeadlessAiCommandInjectionToken),
);

export const selectedAiToolOpenInExternalTerminalCommandInjectable = provide(
  selectedAiToolOpenInExternalTerminalCommandInjectionToken,
  getCommandOfEffectiveTool(openToolInExternalTerminalForToolInjectionToken),
);

export const aiToolIsConfiguredInjectable = provide(
  aiToolIsConfiguredInjectionToken,
  async (di) => {
    const kind = await di.inject(effectiveAiToolKindInjectionToken);
    const customCommand = await di.inject(customAiToolCommandInjectable).promise();

    // No tool gives false, the custom tool with command `""` gives false, and with command
    // `"my-llm"` true. Other kinds count as configured whatever the custom command is.
    return computed(
      () =>
        kind.get() !== noAiToolKind &&
        (kind.get() !== customAiToolKind || customCommand.get() !== ""),
    );
  },
);

/**
 * Goes over the kinds when the returned function is called, not when it is injected, so the list
 * follows the kinds of that moment. The Set drops repeats and keeps the first place: `a`, `b`, `a`
 * becomes `a`, `b`.
 */
const getDistinct = (token: typeof aiToolSkillsDirectoryInjectionToken) => (di: Di) => () => [
  ...new Set(
    di
      .inject(aiToolKindsInjectable)
      .get()
      .flatMap((kind) => di.injectMany(token.for(kind))),
  ),
];

export const aiToolSkillsDirectoriesInjectable = provide(
  aiToolSkillsDirectoriesInjectionToken,
  getDistinct(aiToolSkillsDirectoryInjectionToken),
);

export const aiToolInstructionsIndirectionFilenamesInjectable = provide(
  aiToolInstructionsIndirectionFilenamesInjectionToken,
  (di) => () =>
    getDistinct(aiToolInstructionsFilenameInjectionToken)(di)().filter(
      (name) => name !== agentsInstructionsFilename,
    ),
);

/*
 * Turns the declaration of one AI tool into registrations that are found by the tool's kind: fixed
 * values, two menu rows and its commands. A command can be written once for all shells, once for
 * each shell family, or for each operating system with either of these inside. `getCommandBunch`
 * settles the system, then `getCellSetBunch` registers a cell for each family, which leads either
 * to a builder or to a plain function that gets the container. A value in none of these shapes is
 * refused with an error that names the command.
 */
import { computed } from "mobx";
import type { ComponentType } from "react";
import type { Injectable } from "#core/container/alias.ts";
import { getInjectableBunch, type InjectableBunch } from "#core/container/bunch.ts";
import type { Di } from "#core/container/di.ts";
import { forOperatingSystems } from "#core/container/for-operating-systems.ts";
import type { ForShell } from "#core/container/for-shells.ts";
import { getInjectable } from "#core/container/injectable.ts";
import type { InjectionToken } from "#core/container/injection-token.ts";
import {
  getInjectableForInstantiable,
  type Instantiable,
  isInstantiable,
} from "#core/container/instantiable.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";
import { shellQuoteByFamily } from "#core/utilities/shells/shell-quoting.ts";
import type { ShellFamily } from "#core/utilities/shells/shells.ts";
import { isObject } from "#core/utilities/values/defined.ts";
import { isFunction } from "#core/utilities/values/guards.ts";
import type { MaybePromise } from "#core/utilities/values/types.ts";
import { getDropDownMenuItemsInjectableBunch } from "#ui/components/drop-down-menu/contracts.ts";
import { getMaterialIcon, type NamedIcon } from "#ui/components/icons/named-icons.tsx";
import {
  type AiToolCommand,
  type AiToolCommandOptions,
  type AiToolDescription,
  AiToolSelectionRow,
  aiToolDescriptionInjectionToken,
  aiToolDetectionInjectionToken,
  aiToolDisplayNameInjectionToken,
  aiToolIconInjectionToken,
  aiToolInjectionToken,
  aiToolInstallationInstructionsInjectionToken,
  aiToolInstructionsFilenameInjectionToken,
  aiToolIsInstalledCliCommandInjectionToken,
  aiToolNameInjectionToken,
  aiToolOrderNumberInjectionToken,
  aiToolSettingsInjectionToken,
  aiToolSkillsDirectoryInjectionToken,
  aiToolTopBarMenuKind,
  aiToolTopBarMenuOrderNumbers,
  getAiCommandForTerminalInjectionToken,
  getHeadlessAiCommandInjectionToken,
  getLaunchAiCommandInjectionToken,
  getResumeAiCommandForTerminalInjectionToken,
  openToolInExternalTerminalForToolInjectionToken,
} from "../contracts.ts";

/** Builds a command with what it declares to consume. */
export type AiToolCommandBuilder = Instantiable<() => AiToolCommand>;

/** Builds a command with anything of the window. */
type PlainCommand = (di: Di, options: AiToolCommandOptions) => MaybePromise<string | undefined>;

type ForFamilies<Cell> = Readonly<Record<ShellFamily, Cell>>;
type ForSystems<Value> = {
  readonly macos: Value;
  readonly linux: Value;
  readonly windows: Value;
};

/** One for all shells, or one for each family of them. */
type CellSet<Cell> = Cell | ForFamilies<Cell>;

type AnyCell = AiToolCommandBuilder | PlainCommand;
/**
 * A system may be left out, and then has no such command. A set by families must be whole.
 */
type PerSystem<Cell = AnyCell> = Partial<ForSystems<CellSet<Cell>>>;
type CommandValue<Cell = AnyCell> = CellSet<Cell> | PerSystem<Cell>;

export type AiToolDeclaration = {
  readonly kind: string;
  /**
   * Also the place of the tool's menu row within its band, which is 1000 wide, so it should stay
   * from 0 to 999.
   */
  readonly orderNumber: number;
  /** The kind unless given. */
  readonly name?: string;
  readonly Name?: ComponentType;
  readonly Description?: AiToolDescription;
  readonly Icon?: NamedIcon;
  readonly Settings?: ComponentType;
  readonly InstallationInstructions?: ComponentType;
  /** The file that the tool reads in the folder it works in. */
  readonly instructionsFilename: string;
  /** Relative to the folder it works in. */
  readonly skillsDirectory: string;
  /**
   * Registered twice: as the command for the terminal, and as the launch command, which leaves out
   * plain functions because they need the window's container.
   */
  readonly getCliCommand: CommandValue;
  readonly getResumeCliCommand: CommandValue;
  readonly getOpenToolInExternalTerminalCliCommand: CommandValue;
  /** Reads one prompt from its standard input, and writes the answer. */
  readonly getHeadlessCliCommand?: CommandValue<AiToolCommandBuilder>;
  /** Succeeds where the tool is installed. */
  readonly getAiToolIsInstalledCliCommand?: ForSystems<() => string>;
};

/**
 * Each of these gets its own cell, so a set by families needs all four keys.
 */
const families = ["posix", "fish", "cmd", "powershell"] as const;
/**
 * Any one of these keys marks a value as written by operating system.
 */
const systems = ["macos", "linux", "windows"] as const;

/** One command for all shells, which quotes for each as that reads it. */
export const quotedForEveryShell = <Cell>(
  getCommand: (quote: (text: string) => string) => Cell,
): ForFamilies<Cell> => ({
  posix: getCommand(shellQuoteByFamily.posix),
  fish: getCommand(shellQuoteByFamily.fish),
  cmd: getCommand(shellQuoteByFamily.cmd),
  powershell: getCommand(shellQuoteByFamily.powershell),
});

/**
 * Offers an AI tool to the user:
 *
 *     export const claudeBunch = getAiToolInjectableBunch({
 *       kind: "claude",
 *       orderNumber: 10,
 *       getCliCommand: quotedForEveryShell((quote) => ({
 *         instantiate: () => () => ({ prompt }) => (prompt ? `claude ${quote(prompt)}` : "claude"),
 *       })),
 *       …
 *     });
 */
export const getAiToolInjectableBunch = ({
  kind,
  orderNumber,
  name = kind,
  Name = () => name,
  Description = Nothing,
  Icon = getMaterialIcon("smart_toy"),
  Settings = Nothing,
  InstallationInstructions = Nothing,
  instructionsFilename,
  skillsDirectory,
  getCliCommand,
  getResumeCliCommand,
  getOpenToolInExternalTerminalCliCommand,
  getHeadlessCliCommand,
  getAiToolIsInstalledCliCommand,
}: AiToolDeclaration) => {
  // Registers a ready value under the token's variant for this kind. The id joins both, so the
  // icon of "asker" becomes "ai-tool-icon-asker" and doesn't clash with another tool's.
  const get = <Value>(token: InjectionToken<Value>, value: Value) =>
    getInjectable({
      id: `${token.id}-${kind}`,
      injectionToken: token.for(kind) as InjectionToken<Value>,
      // Components are functions too. They are handed out as they are, not called.
      instantiate: () => value,
    });

  // Both rows of a tool are registered, and detection decides which one is visible; while it is
  // "unknown", neither is. With the order number 10, the installed row lies at 1000 + 10 = 1010
  // and the other at 2000 + 10 = 2010, so installed tools come first and both stay below
  // `sectionEnd`, 3000.
  const getRow = (detection: "installed" | "not-installed", band: number) =>
    getDropDownMenuItemsInjectableBunch({
      id: `ai-tool-selection-row-${detection}-${kind}`,
      kind: aiToolTopBarMenuKind,
      consumptions: [aiToolDetectionInjectionToken],
      instantiate: (di) => {
        const current = di.inject(aiToolDetectionInjectionToken)(kind);

        return () => ({
          id: `${kind}-${detection}`,
          orderNumber: band + orderNumber,
          isVisible: computed(() => current.get() === detection),
          Component: AiToolSelectionRow,
          componentProps: { aiToolKind: kind },
        });
      },
    });

  const getCommands = (options: Omit<CommandOptions, "kind">) =>
    getCommandBunch({ ...options, kind });

  return getInjectableBunch({
    kind: get(aiToolInjectionToken, kind),
    orderNumber: get(aiToolOrderNumberInjectionToken, orderNumber),
    command: getCommands({
      token: getAiCommandForTerminalInjectionToken,
      what: `the launch command of the AI tool "${kind}"`,
      value: getCliCommand,
    }),
    launchCommand: getCommands({
      token: getLaunchAiCommandInjectionToken,
      what: `the launch command of the AI tool "${kind}"`,
      value: getCliCommand,
      plainCells: "skipped",
    }),
    resumeCommand: getCommands({
      token: getResumeAiCommandForTerminalInjectionToken,
      what: `the resume command of the AI tool "${kind}"`,
      value: getResumeCliCommand,
    }),
    externalCommand: getCommands({
      token: openToolInExternalTerminalForToolInjectionToken,
      what: `the command opening the AI tool "${kind}" in an external terminal`,
      value: getOpenToolInExternalTerminalCliCommand,
    }),
    headlessCommand:
      getHeadlessCliCommand &&
      getCommands({
        token: getHeadlessAiCommandInjectionToken,
        what: `the headless command of the AI tool "${kind}"`,
        value: getHeadlessCliCommand,
        plainCells: "refused",
      }),
    name: get(aiToolNameInjectionToken, Name),
    displayName: get(aiToolDisplayNameInjectionToken, name),
    description: get(aiToolDescriptionInjectionToken, Description),
    icon: get(aiToolIconInjectionToken, Icon),
    settings: get(aiToolSettingsInjectionToken, Settings),
    installationInstructions: get(
      aiToolInstallationInstructionsInjectionToken,
      InstallationInstructions,
    ),
    instructionsFilename: get(aiToolInstructionsFilenameInjectionToken, instructionsFilename),
    skillsDirectory: get(aiToolSkillsDirectoryInjectionToken, skillsDirectory),
    installedRow: getRow("installed", aiToolTopBarMenuOrderNumbers.installedAiToolBand),
    notInstalledRow: getRow("not-installed", aiToolTopBarMenuOrderNumbers.notInstalledAiToolBand),
    isInstalledCommand:
      getAiToolIsInstalledCliCommand &&
      forOperatingSystems(
        `${aiToolIsInstalledCliCommandInjectionToken.id}-${kind}`,
        (system, own) =>
          getInjectable({
            ...own,
            injectionToken: aiToolIsInstalledCliCommandInjectionToken.for(kind),
            // Gives the function that writes the check, not its result. Unit tests use the one for
            // macOS.
            instantiate: () =>
              getAiToolIsInstalledCliCommand[system === "unitTesting" ? "macos" : system],
          }),
      ),
  });
};

/**
 * Stands below its use as a default, which works because defaults are evaluated only when the
 * function is called.
 */
const Nothing = () => null;

type CommandOptions = {
  readonly kind: string;
  readonly token: InjectionToken<ForShell<AiToolCommand>>;
  /** Names the command in errors. */
  readonly what: string;
  readonly value: CommandValue;
  /**
   * What happens to plain functions: they are left out, or they throw. Without this they are
   * registered like builders.
   */
  readonly plainCells?: "skipped" | "refused";
};

const getCommandBunch = (options: CommandOptions): InjectableBunch => {
  const { kind, token, value } = options;
  const id = `${token.id}-${kind}`;

  // Must come before `isForSystems`, whose `in` would throw a bare TypeError on a string or
  // undefined, without naming the command.
  refuseUnlessKnownShape(options, value);

  if (!isForSystems(value)) {
    return getCellSetBunch(options, id, value as CellSet<AnyCell>);
  }

  return forOperatingSystems(id, (system, own) => {
    // Unit tests take the command for macOS. A system that was left out gives undefined here, and
    // so no registration.
    const cellSet = value[system === "unitTesting" ? "macos" : system];

    return cellSet && getCellSetBunch(options, own.id, cellSet, own.tags);
  });
};

/**
 * Registers one command for up to four shell families. The tags go to builders and cells alike, so
 * that a cell and the builder it injects belong to the same system.
 */
const getCellSetBunch = (
  options: CommandOptions,
  id: string,
  cellSet: CellSet<AnyCell>,
  tags: readonly string[] = [],
) => {
  // Keyed by the builder object itself. One builder given for all shells is registered once and
  // shared by four cells, while `quotedForEveryShell` with `launchedBy` makes four objects, and so
  // four builders.
  const builders = new Map<AiToolCommandBuilder, Injectable<() => AiToolCommand>>();

  const getBuilder = (builder: AiToolCommandBuilder): Injectable<() => AiToolCommand> => ({
    ...getInjectableForInstantiable(`${id}-builder-${builders.size + 1}`, builder),
    tags,
  });

  const cells = families.map((shellFamily) => {
    // A single cell serves every family. From a set, a family that is missing gives undefined,
    // which is refused below.
    const cell = isCell(cellSet) ? cellSet : cellSet[shellFamily];

    if (!isCell(cell)) {
      refuse(options, cell);
    }

    if (isFunction(cell) && options.plainCells) {
      if (options.plainCells === "refused") {
        throw new Error(
          `Tried to register ${options.what}, but it is a plain function: write it as an AiToolCommandBuilder, { consumptions, instantiate }.`,
        );
      }

      // No cell for this family: whoever looks for the command finds none, rather than one that
      // can't run without a window.
      return undefined;
    }

    // Undefined for a plain function, which is how the cell below tells the two apart.
    const builder = isFunction(cell)
      ? undefined
      : getOrInsertWith(builders, cell, () => getBuilder(cell));

    return getInjectable({
      id: `${id}-for-${shellFamily}`,
      tags,
      injectionToken: options.token.for(options.kind) as InjectionToken<ForShell<AiToolCommand>>,
      // A builder's command is injected once, as the cell is instantiated. A plain function gets
      // the container anew with each call, and so injects what it needs only when the command is
      // asked for.
      instantiate: (di) => ({
        shellFamily,
        value: builder
          ? di.inject(builder)
          : (commandOptions) => (cell as PlainCommand)(di, commandOptions),
      }),
    });
  });

  // The builders are registered along with the cells, since the cells inject them.
  return getInjectableBunch([...builders.values(), ...cells]);
};

const isCell = (value: unknown): value is AnyCell => isFunction(value) || isInstantiable(value);

/**
 * One system's key is enough, so `{ linux: … }` counts and gives a command on Linux only. A set
 * with the keys posix, fish, cmd and powershell has none of them and is treated as the same on all
 * systems. Cells are ruled out first, as they may be objects too.
 */
const isForSystems = (value: CommandValue): value is PerSystem =>
  !isCell(value) && systems.some((system) => system in value);

/**
 * Only a coarse check, which lets any function or object through. What is wrong inside a set shows
 * when its cells are looked up by family.
 */
const refuseUnlessKnownShape = (options: CommandOptions, value: unknown) => {
  if (!isFunction(value) && !isObject(value)) {
    refuse(options, value);
  }
};

/**
 * Names the type, not the value: a missing family ends in "undefined". It never returns, so
 * callers need no branch after it.
 */
const refuse = ({ what }: CommandOptions, value: unknown): never => {
  throw new Error(
    `Tried to register ${what}, but it is written in a shape Ostrel does not know: ${typeof value}.`,
  );
};

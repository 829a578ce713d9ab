import type { AskAiUse } from "#core/ask-ai/contracts.ts";
import type { Factory, ScopeIds } from "#core/container/alias.ts";
import { getInjectableBunch } from "#core/container/bunch.ts";
import { getInjectable2 } from "#core/container/injectable.ts";
import {
  type AnyToken,
  getInjectionToken2,
  getServiceInjectionToken,
  type InjectionToken2,
} from "#core/container/injection-token.ts";
import { getTokenOfKind } from "#core/container/scoped-kinds.ts";
import { getOrInsertWith } from "#core/utilities/collections/maps.ts";

// Questions of extensions to the user's AI tool, each approved by the user as it is written

export type AskAiTemplate = {
  /** Letters, digits, "-" and "_". */
  readonly id: string;
  /** The tool answers in the background, or is started in a terminal. */
  readonly use: AskAiUse;
  /** Says what is asked, when the user is to approve it. */
  readonly title: string;
  /** The prompt. `{namespace}` stands for a value that is given when it is used. */
  readonly template: string;
  /** What an answer must match. */
  readonly schema?: object;
};

export type AskAiTemplateRecord = { readonly template: AskAiTemplate; readonly scopeIds: ScopeIds };

export type AskAiTemplateValues = Readonly<Record<string, string>>;

export type AskAiAnswer = {
  readonly text: string;
  /** What the text means, for a template with a schema. */
  readonly value?: unknown;
};

export type AskAiForAnswer = (options: {
  readonly values: AskAiTemplateValues;
  readonly signal?: AbortSignal;
  /** Given each piece of the answer as it comes. */
  readonly onText?: (text: string) => void;
}) => Promise<AskAiAnswer>;

export type BuildSelectedAiToolCommand = (options: {
  readonly dir: string;
  readonly values: AskAiTemplateValues;
}) => Promise<string>;

const placeholder = /\{([\w-]+)\}/g;

/** The names in braces, each once. */
export const getAskAiTemplatePlaceholders = (template: string): readonly string[] => [
  ...new Set(Array.from(template.matchAll(placeholder), ([, name = ""]) => name)),
];

/** Declares a template. Its mistakes are told at once. */
export const getAskAiTemplate = <const Template extends AskAiTemplate>(
  declaration: Template,
): Template => {
  const { id, use, title, template } = declaration;

  if (!/^[\w-]+$/.test(id)) {
    throw new Error(
      `Tried to declare Ask AI template "${id}", but its id may have only letters, digits, "-" and "_".`,
    );
  }

  if (use !== "answer" && use !== "terminal") {
    throw new Error(
      `Tried to declare Ask AI template "${id}" for the use "${use}", but it may be only "answer" or "terminal".`,
    );
  }

  if (!title.trim()) {
    throw new Error(`Tried to declare Ask AI template "${id}" with a blank title.`);
  }

  if (!template.replace(placeholder, "").trim()) {
    throw new Error(
      `Tried to declare Ask AI template "${id}" with nothing but placeholders, but what it asks must be apparent from its text.`,
    );
  }

  return declaration;
};

/** By a template, and then by the scopes that it is registered in. */
const getTemplateToken = <TokenFactory extends Factory>(tokenId: string) => {
  const createToken = (id: string) => getTokenOfKind<TokenFactory>(tokenId, id);
  const tokens = new Map<string, ReturnType<typeof createToken>>();

  return getInjectionToken2<TokenFactory>({ id: tokenId, cardinality: "zero-or-many" })(
    // Templates of one id share their token, whichever object declares them.
    ({ id }: Pick<AskAiTemplate, "id">) => getOrInsertWith(tokens, id, () => createToken(id)),
  );
};

export const askAiForAnswerInjectionToken =
  getTemplateToken<() => AskAiForAnswer>("ask-ai-for-answer");

export const openAskAiTemplateLimitsInjectionToken = getTemplateToken<() => () => Promise<void>>(
  "open-ask-ai-template-limits",
);

export const buildSelectedAiToolCommandInjectionToken = getTemplateToken<
  () => BuildSelectedAiToolCommand
>("build-selected-ai-tool-command");

export const navigateToAskAiTemplatePermissionInjectionToken = getTemplateToken<
  () => () => Promise<void>
>("navigate-to-ask-ai-template-permission");

export const askAiTemplateDeclarationInjectionToken = getInjectionToken2<() => AskAiTemplateRecord>(
  { id: "ask-ai-template-declaration", cardinality: "zero-or-many" },
)();

type ForTemplate<Operation extends (options: never) => unknown> = (
  options: AskAiTemplateRecord & Parameters<Operation>[0],
) => ReturnType<Operation>;

/** Resolves with the answer, or rejects with the reason why there is none. */
export const answerWithAskAiTemplateInjectionToken = getServiceInjectionToken<
  ForTemplate<AskAiForAnswer>
>("answer-with-ask-ai-template");

/** Gives the command line that starts the chosen AI tool on the prompt. */
export const buildAskAiTemplateCommandInjectionToken = getServiceInjectionToken<
  ForTemplate<BuildSelectedAiToolCommand>
>("build-ask-ai-template-command");

/** Opens where the user says how often a template may be used. */
export const openAskAiTemplateLimitsHostInjectionToken = getServiceInjectionToken<
  (record: AskAiTemplateRecord) => Promise<void>
>("open-ask-ai-template-limits-host");

/** Takes the user to where he approves a template. */
export const navigateToAskAiTemplatePermissionHostInjectionToken = getServiceInjectionToken<
  (record: AskAiTemplateRecord) => Promise<void>
>("navigate-to-ask-ai-template-permission-host");

/** Registers a template, with what its own registration does with it. */
export const getAskAiTemplateInjectableBunch = (template: AskAiTemplate) => {
  const { id, use } = template;

  const getForTemplate = (
    templateToken: AnyToken & { readonly id: string },
    hostToken: InjectionToken2<() => (options: never) => unknown>,
  ) =>
    getInjectable2({
      id: `${templateToken.id}-${id}`,
      injectionToken: ({ scopeIds }) =>
        (templateToken.for as (specifier: unknown) => AnyToken)(template).for(
          scopeIds as never,
        ) as AnyToken,
      consumptions: [hostToken],
      instantiate: (di) => () => (options?: object) =>
        (di.inject(hostToken)() as (options: object) => unknown)({
          ...options,
          template,
          scopeIds: di.scopeIds,
        }),
    });

  return getInjectableBunch({
    declaration: getInjectable2({
      id: `ask-ai-template-${id}`,
      injectionToken: askAiTemplateDeclarationInjectionToken,
      instantiate: (di) => () => ({ template, scopeIds: di.scopeIds }),
    }),
    ...(use === "answer"
      ? {
          answer: getForTemplate(
            askAiForAnswerInjectionToken,
            answerWithAskAiTemplateInjectionToken,
          ),
          limits: getForTemplate(
            openAskAiTemplateLimitsInjectionToken,
            openAskAiTemplateLimitsHostInjectionToken,
          ),
        }
      : {
          command: getForTemplate(
            buildSelectedAiToolCommandInjectionToken,
            buildAskAiTemplateCommandInjectionToken,
          ),
        }),
    permission: getForTemplate(
      navigateToAskAiTemplatePermissionInjectionToken,
      navigateToAskAiTemplatePermissionHostInjectionToken,
    ),
  });
};

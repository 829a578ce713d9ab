import type { AskAiUse } from "#core/ask-ai/contracts.ts";

/** The user's decision about a template of an extension, and how often it was used. */
export type TemplateRecord = {
  readonly extensionName: string;
  readonly templateId: string;
  readonly title: string;
  readonly use: AskAiUse;
  /** The text that the decision is about, and when it was made. */
  readonly approval?: { readonly text: string; readonly approvedAt: number } | undefined;
  readonly denial?: { readonly text: string; readonly deniedAt: number } | undefined;
  /** The most answers in any 24 hours, and the longest time for one. Null for no limit. */
  readonly dailyCap: number | null;
  readonly durationCapMs: number | null;
  /** In the last 24 hours, the oldest first. */
  readonly usedAt: readonly number[];
  readonly totalUses: number;
};

export type TemplateRecordRef = Pick<
  TemplateRecord,
  "extensionName" | "templateId" | "use" | "title"
>;

const defaultDailyCap = 50;
const defaultDurationCapMs = 10 * 60_000;

export const getDefaultRecord = ({
  extensionName,
  templateId,
  title,
  use,
}: TemplateRecordRef): TemplateRecord => ({
  extensionName,
  templateId,
  title,
  use,
  dailyCap: defaultDailyCap,
  durationCapMs: defaultDurationCapMs,
  usedAt: [],
  totalUses: 0,
});

export const getRecordKey = ({
  extensionName,
  templateId,
  use,
}: Omit<TemplateRecordRef, "title">): string => JSON.stringify([extensionName, templateId, use]);

const day = 24 * 60 * 60_000;

export const getUsesOfLastDay = ({ usedAt }: Pick<TemplateRecord, "usedAt">, now: number) =>
  usedAt.filter((time) => time > now - day);

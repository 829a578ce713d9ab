/** The commands that the page with the surveys takes. */
const surveyCommands = ["setProject", "identifyUser", "showForm"] as const;

export type SurveyCommand = {
  readonly command: (typeof surveyCommands)[number];
  readonly args: readonly unknown[];
};

export const isSurveyCommand = (message: unknown): message is SurveyCommand => {
  const { command, args } = (message ?? {}) as Partial<SurveyCommand>;

  return surveyCommands.some((known) => known === command) && Array.isArray(args);
};

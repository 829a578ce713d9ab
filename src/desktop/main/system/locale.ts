/** The system's locale as "en-US". */
export const systemLocale = (environment = process.env): string => {
  const chosen = environment.LC_ALL || environment.LC_MESSAGES || environment.LANG || "";
  // "de_AT.UTF-8@euro" is Austrian German; "C" and "POSIX" are no language.
  const [, language, region] = /^([a-z]{2,3})(?:_([A-Z]{2}))?(?:[.@]|$)/.exec(chosen) ?? [];

  if (!language) {
    return "en-US";
  }

  return region ? `${language}-${region}` : language;
};

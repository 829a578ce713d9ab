/** `toUtf8Locale("de_DE.iso88591@euro", "en-US")` gives "de_DE.UTF-8@euro". */
export const toUtf8Locale = (lang: string | undefined, systemLocale: string): string => {
  // An empty lang counts as missing. "pt-BR" becomes "pt_BR" and ends as "pt_BR.UTF-8".
  const given = lang || systemLocale.replace("-", "_");
  const [, language = given, characterSet = "", modifier = ""] =
    /^([^.@]+)(?:\.([^@]*))?(@.*)?$/.exec(given) ?? [];

  // "en_US.utf8" is UTF-8 already and keeps its spelling.
  return /^utf-?8$/i.test(characterSet) ? given : `${language}.UTF-8${modifier}`;
};

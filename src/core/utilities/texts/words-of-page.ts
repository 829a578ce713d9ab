const longest = 300;

/**
 * The words of a page, for who can show no more than a line: its title, or else its text. Other texts stay as they are.
 */
export const getWordsOfPage = (text: string): string => {
  if (!/^\s*<(?:!doctype|html|head|body)\b/i.test(text)) {
    return text;
  }

  const title = /<title[^>]*>([^<]+)/i.exec(text)?.[1]?.trim();
  const words = text
    .replace(/<(script|style)\b.*?<\/\1>/gis, " ")
    .replace(/<[^>]*>/g, " ")
    .replace(/\s+/g, " ")
    .trim();

  return title || words.slice(0, longest);
};

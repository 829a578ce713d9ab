/*
 * Draws the text of an extension and decides for each src in it what is loaded: an inlined picture
 * of the package, a web address as it stands, or nothing. Other attributes, such as those of
 * links, pass unchanged.
 */
import { getInjectableComponent2 } from "#core/container/components/injectable-component.tsx";
import { Markdown } from "#ui/components/markdown/markdown.tsx";
import type { MarkdownFile } from "../contracts.ts";
import { ExtensionMarkdown } from "./contracts.ts";

const Text = ({ file }: { readonly file: MarkdownFile }) => {
  const getPicture = (reference: string) => {
    // Only own keys count, or a reference like "constructor" would give an inherited function.
    if (Object.hasOwn(file.inlinedImages, reference)) {
      return file.inlinedImages[reference];
    }

    // Others would be asked of our own server.
    return /^https?:/i.test(reference) ? reference : undefined;
  };

  return (
    <Markdown
      withHtml
      urlTransform={(url, attribute) => (attribute === "src" ? getPicture(url) : url)}
    >
      {file.content}
    </Markdown>
  );
};

export const ExtensionMarkdownComponent = getInjectableComponent2({
  id: "extension-markdown",
  injectionToken: ExtensionMarkdown,
  Component: Text,
});

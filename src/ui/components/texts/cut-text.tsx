import type { ComponentProps } from "react";
import { asStylesheet } from "#core/stylesheets/contracts.ts";
import { Span } from "#ui/elements/elements.ts";
import { closeGap } from "./close-gaps.ts";

/** How much of the end is never cut off. */
const endLength = 8;

const isMadeOfWords = (text: string) => /^[\p{L}\s]+$/u.test(text);

/**
 * A name on one line. Where there is too little room it is cut in its middle, as many names begin alike: those of
 * pods and of clusters. What is made of words is cut at its end.
 */
export const CutText = ({
  text,
  $className,
  ...props
}: { readonly text: string } & ComponentProps<typeof Span>) =>
  text.length <= 2 * endLength || isMadeOfWords(text) ? (
    <Span $font={{ textOverflow: "ellipsis" }} {...props} $className={$className}>
      {text}
    </Span>
  ) : (
    <Span
      $ref={closeGap}
      data-start={text.slice(0, -endLength)}
      data-end={text.slice(-endLength)}
      {...props}
      $className={["CutText", $className]}
    >
      <span>{text}</span>
    </Span>
  );

export const cutTextStylesheet = asStylesheet({
  id: "ui/components/texts/cut-text.css",
  css: `
.CutText {
  position: relative;
  display: flex;
  min-width: 0;
  white-space: pre;

  &::before {
    content: attr(data-start) / "";
    flex-shrink: 1000000;
    overflow: hidden;
    text-overflow: ellipsis;
  }

  /* Where there is hardly any room, the last letters are those that stay. */
  &::after {
    content: attr(data-end) / "";
    position: relative;
    left: var(--gap, 0);
    display: flex;
    justify-content: flex-end;
    min-width: 0;
    overflow: hidden;
  }

  /* The whole text lies above its two parts, unseen: it is what the mouse selects and what screen readers say. */
  > span {
    position: absolute;
    inset: 0;
    overflow: hidden;
    color: transparent;

    &::selection { color: transparent; }
  }
}
`,
});

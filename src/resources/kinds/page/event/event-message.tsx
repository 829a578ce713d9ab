/*
 * Renders an event message coloured by whether it is a warning, with a tooltip that repeats the
 * text in the same colour.
 */
import { P, Span } from "#ui/elements/elements.ts";
import { getTooltipProps } from "#ui/elements/plugins/tooltip.tsx";

type Message = { readonly message: string; readonly isWarning: boolean };

const getColor = (isWarning: boolean) => (isWarning ? "critical" : "textDefault");

/**
 * pre-wrap keeps the line breaks of the message, and anywhere lets long unbroken words wrap within
 * the width of 450.
 */
export const EventMessageTooltipContent = ({ message, isWarning }: Message) => (
  <P
    $color={getColor(isWarning)}
    $style={{ maxWidth: 450, whiteSpace: "pre-wrap", overflowWrap: "anywhere" }}
  >
    {message}
  </P>
);

export const EventMessage = ({ message, isWarning }: Message) => (
  <Span
    $color={getColor(isWarning)}
    $tooltip={getTooltipProps({
      Content: EventMessageTooltipContent,
      contentProps: { message, isWarning },
      position: "top-start",
    })}
  >
    {message}
  </Span>
);

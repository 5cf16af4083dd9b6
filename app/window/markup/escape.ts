const marks: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' };

/** Writes a text so that markup shows it as it stands. */
export const escapeMarkup = (text: string) => text.replace(/[&<>"']/g, (mark) => marks[mark] as string);

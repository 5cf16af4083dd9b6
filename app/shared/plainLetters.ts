/** A text for comparing what somebody types: "izmir" finds "İzmir", and "muller" finds "Müller". */
export const plainLetters = (text: string) =>
  text
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .replaceAll('ı', 'i')
    .toLowerCase();

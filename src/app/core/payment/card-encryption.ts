import { encrypt } from './rsa';

/** The fields of a card that never leave the device in the clear. */
interface CardSecrets {
  cvv?: string;
  numberCard?: string;
  numcard?: string;
}

/**
 * Gives a new record with the card's secrets encrypted. The record given stays as it was, so that a second
 * try starts from the card again. Without a key it fails: nothing may be sent then.
 */
export function encryptCardData<Card extends CardSecrets>(card: Card, publicKey: string | null | undefined): Card {
  if (!publicKey) throw new Error('No key to encrypt the card with');
  const encrypted = { ...card };
  for (const field of ['cvv', 'numberCard', 'numcard'] as const) {
    const secret = card[field];
    if (secret) encrypted[field] = encrypt(publicKey, secret);
  }
  return encrypted;
}

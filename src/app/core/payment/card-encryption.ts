import { encrypt } from './rsa';

/** Fields of a card that never leave the device unencrypted. */
interface CardSecrets {
  cvv?: string;
  numberCard?: string;
  numcard?: string;
}

/**
 * Returns a copy of the card with its secrets encrypted. The original stays unchanged, so that another try can start
 * from it. Throws without a key, because nothing may be sent then.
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

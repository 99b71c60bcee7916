import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { DataEventsService } from '../events/data-events.service';
import { FilesService } from './files.service';
import { android, ios, setUpDevice, web } from './testing/device';

describe('Invoice files', () => {
  let downloads: string[];
  let contents: Blob[];

  beforeEach(() => {
    downloads = [];
    contents = [];
    URL.createObjectURL = (file) => `blob:${contents.push(file as Blob)}`;
    vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
      downloads.push(this.download);
    });
  });
  afterEach(() => vi.restoreAllMocks());

  const outcomes = () => {
    const told: unknown[] = [];
    const dataEvents = TestBed.inject(DataEventsService);
    for (const key of ['FILE_SAVE_ALERT_INVOICE', 'FILE_SAVE_ALERT_ACCOUNT'] as const) {
      dataEvents.getDataEvent(key).subscribe((outcome) => told.push(outcome?.alertType));
    }
    return told;
  };
  const saveAs = { page: 'invoice-history', name: 'f.pdf' } as const;

  test('are saved by the browser under their name', async () => {
    setUpDevice(web);
    await TestBed.inject(FilesService).handleFileDownloadSuccess('pdf', 'x', 'application/pdf', saveAs);
    expect(downloads).toEqual(['f.pdf']);
    expect(outcomes()).toEqual(['success', undefined]);
  });

  test.each([
    ['success', async () => undefined],
    ['error', () => Promise.reject(new Error('full'))],
  ])('are saved to the download folder of a device: %s', async (outcome, save) => {
    const device = setUpDevice(android);
    device.saveDownload.mockImplementation(save);
    await TestBed.inject(FilesService).handleFileDownloadSuccess('pdf', 'x', 'application/pdf', saveAs);
    expect(device.saveDownload).toHaveBeenCalledWith('f.pdf', expect.any(Blob));
    expect(outcomes()).toEqual([outcome, undefined]);
  });

  test('are shown in a window that can not reach the app, or downloaded when windows are blocked', async () => {
    setUpDevice(web);
    const page = { opener: window, location: { href: '' } };
    const open = vi.spyOn(window, 'open').mockReturnValue(page as unknown as Window);
    const files = TestBed.inject(FilesService);
    await files.handleFileDownloadSuccess('XML', 'x', 'application/pdf');
    expect(page).toEqual({ opener: null, location: { href: 'blob:1' } });
    expect(contents[0].type).toBe('text/xml');

    open.mockReturnValue(null);
    await files.handleFileDownloadSuccess('pdf', 'x', 'application/pdf');
    expect(downloads).toEqual(['download']);
  });

  test('have an address of the file server for each kind that the invoice has', () => {
    setUpDevice({ ...ios, unaraServerUrl: 'https://unara.example' });
    const invoice = { config: { actions: { downloadUrl: { url: '/api/f' }, tertiaryAction: { url: '/api/x' } } } };
    const files = TestBed.inject(FilesService);
    const links = (['pdf', 'kude', 'xml'] as const).map((kind) => files.getFileDownloadLink(kind, invoice));
    expect(links).toEqual(['https://unara.example/api/f?_format=json', '', 'https://unara.example/api/x?_format=json']);
  });

  test.each([
    ['the back end', { error: new Blob(['{"message":"No hay factura"}']) }, { message: 'No hay factura' }],
    ['something on the way', { error: new Blob(['<html>']) }, undefined],
    ['nobody', {}, undefined],
  ])('that fail tell why: %s', async (_, failure, reason) => {
    setUpDevice(web);
    expect(await TestBed.inject(FilesService).getErrorResponseBlob(failure)).toEqual(reason);
  });
});

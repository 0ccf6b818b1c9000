import { Barcode } from 'lucide-react'
import { type ReactNode, useId, useState } from 'react'
import { readOnce, sendJson } from '@/core/api'
import type { EventDialogProps } from '@/core/shell'
import { readText, writeText } from '@/core/storage'
import {
  BARCODE_LABEL_SIZES,
  type BarcodeLabelSize,
  type BarcodePrintMode,
  getBarcodeLabelSize,
  labelCopies,
  printBarcodeLabels,
} from './barcodeLabels'
